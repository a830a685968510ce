import { ApiError } from '../../core/api/ApiError.ts';
import { formatReading, readDecimal } from '../../core/display/decimals.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useLatest } from '../../core/ui/useLatest.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isSameInput } from '../forms/isSameInput.ts';
import { useKeptInput } from '../forms/useKeptInput.ts';
import type { FormState } from '../forms/useVersionedForm.ts';
import { VersionedForm } from '../forms/VersionedForm.tsx';
import { isKnownState } from '../writing/isKnownState.ts';
import { useSingleSave } from '../writing/useSingleSave.ts';
import { CableDrumSelect } from './CableDrumSelect.tsx';
import {
  cableMarkerLength,
  MARKER_LIMITS,
  type MeteredCableEnd,
  markerNumber,
  parseMarkerValue,
  textOrEmpty,
} from './cableEnds.ts';
import { type OfferedDrum, sortCableDrums } from './sortCableDrums.ts';
import '../editing.css';

export interface CableMeterValues<End extends MeteredCableEnd> {
  /** The cable's display name. */
  readonly name: string;
  readonly ends: readonly End[];
  readonly disabled: boolean;
  readonly drums: readonly OfferedDrum[];
  readonly rezizCount: number | null;
  readonly currentDrumId: string | null;
  /**
   * Saves one end, which is passed with its current version. `cableDrumId` is missing if the drum doesn't change,
   * and null if it is removed. Resolves when the screen shows what was saved.
   */
  readonly onSave: (
    end: End,
    marker: number | null,
    labelInstalled: boolean,
    cableDrumId?: string | null,
  ) => Promise<unknown>;
}

interface Props<End extends MeteredCableEnd> extends CableMeterValues<End> {
  readonly onClose: () => void;
}

export function CableMeterDialog<End extends MeteredCableEnd>(props: Props<End>) {
  const { name, ends, disabled, drums, rezizCount, currentDrumId, onClose } = props;
  const { t, locale } = useTexts();
  const key = `cable-meter:${ends.map(({ id }) => id).join(' ')}`;
  const openEntry = (): Entry => ({
    rows: ends.map((end) => openRow(end, locale)),
    drumId: textOrEmpty(currentDrumId),
    knownDrums: [{ drumId: currentDrumId }],
  });
  // Undefined until the user types, so that the fields follow the records.
  const [typedEntry, setTypedEntry, , forgetEntry] = useKeptInput<Entry | undefined>(
    key,
    () => undefined,
    (typed) => typed !== undefined && holdsInput(typed),
  );
  const entry = typedEntry ?? openEntry();
  const { rows, drumId } = entry;
  const {
    isPending: isSaving,
    error,
    save,
    reset,
  } = useSingleSave(() => hasSentArrived(entry, ends, currentDrumId));
  const latest = useLatest({ ...props, isDone: isAllStored(entry, ends, currentDrumId) });
  const isInvalid = rows.some(hasInvalidMarker);
  const length = cableMarkerLength({
    ends: rows.map(({ end, typed }) => ({ ...end, marker: parseMarkerValue(typed) })),
  });
  const form: FormState = {
    key,
    isEdited: holdsInput(entry),
    isSaving,
    isSaved: false,
    canSend: !isInvalid,
    error,
    submit,
    reload() {
      reset();
      setEntry((typed) => renewEntry(typed, openEntry()));
    },
    discard: forgetEntry,
  };

  function close() {
    forgetEntry();
    onClose();
  }

  function setEntry(change: (current: Entry) => Entry) {
    setTypedEntry((current) => change(current ?? openEntry()));
  }

  function changeRow(endId: string, change: Partial<Row>) {
    setEntry((current) => ({
      ...current,
      rows: current.rows.map((row) => (row.end.id === endId ? { ...row, ...change } : row)),
    }));
  }

  /** Discards the saved input, unless the user has opened the dialog again and typed other values since. */
  function forgetSent() {
    let isAll = true;
    setEntry((current) => {
      isAll = isSameInput(typedValues(current), typedValues(entry));
      return current;
    });
    if (isAll) forgetEntry();
  }

  function markSaved(saved: Row) {
    setEntry((current) => ({
      ...current,
      rows: current.rows.map((row) =>
        row.end.id === saved.end.id && isSame(typedState(row), typedState(saved))
          ? { ...row, isSaved: true }
          : row,
      ),
    }));
  }

  /** Saves one end after the other. The first write also contains a changed drum. */
  async function saveChanges() {
    let isDrumSent = false;
    for (const row of rows) {
      const { ends: currentEnds, currentDrumId: storedDrumId, onSave } = latest.current;
      const chosenDrumId = drumId || null;
      const carriesDrum = !isDrumSent && isDrumTouched(entry) && chosenDrumId !== storedDrumId;
      const isLast = row === rows.at(-1);
      if (row.isSaved || !(isTouched(row) || (isLast && carriesDrum))) continue;

      const end = currentEnds.find(({ id }) => id === row.end.id);
      if (!carriesDrum && isStored(row, end)) {
        markSaved(row);
        continue;
      }
      const isDrumKnown = !carriesDrum || isKnownState({ drumId: storedDrumId }, entry.knownDrums);
      // If the office has moved the end to another object, the marker was read at the wrong place.
      const isMoved = end?.endpointId !== row.end.endpointId;
      if (!end || isMoved || !isKnownState(stateOf(end), row.known) || !isDrumKnown) {
        throw new ApiError(409, 'STALE_WRITE');
      }
      const typed = typedState(row);
      changeRow(end.id, { known: [...row.known, typed] });
      if (carriesDrum) {
        setEntry((current) => ({
          ...current,
          knownDrums: [...current.knownDrums, { drumId: chosenDrumId }],
        }));
        await onSave(end, typed.marker, typed.label, chosenDrumId);
        isDrumSent = true;
      } else {
        await onSave(end, typed.marker, typed.label);
      }
      markSaved(row);
    }
  }

  function submit() {
    if (disabled || isInvalid) return;
    void save(saveChanges, {
      onStored: forgetSent,
      onSuccess: (_, isLate) => (!isLate || latest.current.isDone) && close(),
    });
  }

  return (
    <VersionedForm
      form={form}
      dialog={{ title: `${t('fieldPlan.meter')} · ${name}`, onClose }}
      canSave={!disabled}
    >
      {(currentDrumId !== null || sortCableDrums(drums, rezizCount).length > 0) && (
        <CableDrumSelect
          drums={drums}
          rezizCount={rezizCount}
          currentDrumId={currentDrumId}
          value={drumId}
          onChange={(chosen) => setEntry((current) => ({ ...current, drumId: chosen }))}
          testId="cable-drum-select"
        />
      )}
      {rows.map(({ end, typed, label, isSaved }) => (
        <fieldset
          key={end.id}
          className="stack"
          aria-label={`${t('reziz.end')} ${end.side}`}
          disabled={isSaved}
        >
          <DecimalField
            label={end.side === 'A' ? t('offlineField.markerStart') : t('offlineField.markerEnd')}
            value={typed}
            onChange={(text) => changeRow(end.id, { typed: text })}
            limits={MARKER_LIMITS}
            hint={end.endpointLabel}
          />
          <label>
            <input
              type="checkbox"
              checked={label}
              onChange={({ target }) => changeRow(end.id, { label: target.checked })}
            />
            {t('cableLabelInstalled')}
          </label>
          {isSaved && (
            <p role="status" className="done-note">
              {t('stage322.saved')}
            </p>
          )}
        </fieldset>
      ))}
      <p>
        {t('reziz.calculatedLength')} ·{' '}
        <b>{length === null ? t('meterNotSpecified') : formatMetres(length)}</b>
      </p>
    </VersionedForm>
  );
}

type EndState = { readonly marker: number | null; readonly label: boolean };

interface Row {
  /** The end as the dialog last read it. */
  readonly end: MeteredCableEnd;
  readonly typed: string;
  readonly label: boolean;
  /** The state that the dialog has read, followed by the states that it has sent. */
  readonly known: readonly [EndState, ...EndState[]];
  readonly isSaved: boolean;
}

interface Entry {
  readonly rows: readonly Row[];
  readonly drumId: string;
  /** The drum that the dialog has read, followed by those that it has sent. */
  readonly knownDrums: readonly { readonly drumId: string | null }[];
}

function typedValues({ rows, drumId }: Entry) {
  return [drumId, ...rows.map(typedState)];
}

/** Returns the stored values with the changes that the user has typed. */
function renewEntry(typed: Entry, read: Entry): Entry {
  return {
    ...read,
    drumId: isDrumTouched(typed) ? typed.drumId : read.drumId,
    rows: read.rows.map((row) => {
      const changed = typed.rows.find(({ end, isSaved }) => end.id === row.end.id && !isSaved);
      if (!changed) return row;
      const [first] = changed.known;
      return {
        ...row,
        ...(parseMarkerValue(changed.typed) !== first.marker && { typed: changed.typed }),
        ...(changed.label !== first.label && { label: changed.label }),
      };
    }),
  };
}

function holdsInput(entry: Entry): boolean {
  const { rows } = entry;
  return (
    isDrumTouched(entry) || rows.some(hasInvalidMarker) || rows.some((row) => !row.isSaved && isTouched(row))
  );
}

function isDrumTouched({ drumId, knownDrums }: Entry): boolean {
  return knownDrums.length > 1 || (drumId || null) !== knownDrums[0]?.drumId;
}

function hasInvalidMarker({ typed }: Row): boolean {
  return readDecimal(typed, MARKER_LIMITS) === 'invalid';
}

/** Whether all changes that the user has typed were sent and are stored. */
function isAllStored(entry: Entry, ends: readonly MeteredCableEnd[], drumId: string | null): boolean {
  return (
    (!isDrumTouched(entry) || (entry.knownDrums.length > 1 && (entry.drumId || null) === drumId)) &&
    entry.rows.every(
      (row) =>
        row.isSaved ||
        !isTouched(row) ||
        isStored(
          row,
          ends.find(({ id }) => id === row.end.id),
        ),
    )
  );
}

/** Whether something was sent and all of it is stored, whatever the user has typed since. */
function hasSentArrived(
  { rows, knownDrums }: Entry,
  ends: readonly MeteredCableEnd[],
  drumId: string | null,
) {
  const sentRows = rows.filter(({ isSaved, known }) => !isSaved && known.length > 1);
  const isDrumSent = knownDrums.length > 1;
  return (
    (isDrumSent || sentRows.length > 0) &&
    (!isDrumSent || knownDrums.at(-1)?.drumId === drumId) &&
    sentRows.every((row) =>
      hasArrived(
        row,
        ends.find(({ id }) => id === row.end.id),
      ),
    )
  );
}

function hasArrived({ known }: Row, end: MeteredCableEnd | undefined): end is MeteredCableEnd {
  const [sent] = known.slice(1).slice(-1);
  return end !== undefined && sent !== undefined && isSame(sent, stateOf(end));
}

/** Whether the values typed in this row were sent and are stored. */
function isStored(row: Row, end: MeteredCableEnd | undefined): boolean {
  return hasArrived(row, end) && isSame(typedState(row), stateOf(end));
}

function isSame(a: EndState, b: EndState): boolean {
  return a.marker === b.marker && a.label === b.label;
}

function openRow(end: MeteredCableEnd, locale: string): Row {
  const state = stateOf(end);
  return {
    end,
    typed: formatReading(end.marker, locale),
    label: state.label,
    known: [state],
    isSaved: false,
  };
}

function stateOf(end: MeteredCableEnd): EndState {
  return { marker: markerNumber(end), label: end.physicalLabelInstalled ?? false };
}

function typedState({ typed, label }: Row): EndState {
  return { marker: parseMarkerValue(typed), label };
}

function isTouched(row: Row): boolean {
  return row.known.length > 1 || !isKnownState(typedState(row), row.known);
}
