/*
 * Records the markers, labels and drum of one cable, whose ends are saved one by one. Each end has
 * a `Row` with its typed values, the states that the dialog has read or sent, and whether it is
 * saved; `knownDrums` does the same for the drum. `saveChanges` checks each changed row against
 * the latest props before sending it, and the dialog closes when all have gone through. If one
 * fails, the next attempt skips the ends already saved.
 */
import { useId, useLayoutEffect, useRef, useState } from 'react';
import { ApiError } from '../core/api/ApiError.ts';
import { formatReading, readDecimal } from '../core/display/decimals.ts';
import { DecimalField } from '../core/ui/DecimalField.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { CableDrumSelect } from './CableDrumSelect.tsx';
import {
  cableMarkerLength,
  MARKER_LIMITS,
  type MeteredCableEnd,
  markerNumber,
  parseMarkerValue,
  textOrEmpty,
} from './cableEnds.ts';
import { isKnownState } from './isKnownState.ts';
import { type CableDrum, sortCableDrums } from './sortCableDrums.ts';
import { useSingleSave } from './useSingleSave.ts';
import type { FormState } from './useVersionedForm.ts';
import { VersionedForm } from './VersionedForm.tsx';
import './editing.css';

export interface CableMeterValues<End extends MeteredCableEnd> {
  /** The cable's title. */
  readonly name: string;
  readonly ends: readonly End[];
  readonly disabled: boolean;
  readonly drums: readonly CableDrum[];
  readonly rezizCount: number | null;
  readonly currentDrumId: string | null;
  /**
   * Saves one end, which comes in its current version. The drum is left out unless it changes; null takes it away. Done
   * when the screen shows what was saved.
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
  // Filled only when the dialog opens, so that new props don't overwrite what is typed; `reload`
  // takes them over.
  const [rows, setRows] = useState(() => ends.map((end) => openRow(end, locale)));
  const [drumId, setDrumId] = useState(textOrEmpty(currentDrumId));
  // The drum as read, followed by each one sent. More than one entry means that a drum has been
  // sent.
  const [knownDrums, setKnownDrums] = useState([{ drumId: currentDrumId }]);
  const { isPending: isSaving, error, save, reset } = useSingleSave();
  const latest = useLatest(props);

  // The select uses '' for no drum, the props use null. Once a drum was sent it stays touched,
  // even if the old one is chosen again.
  const isDrumTouched = knownDrums.length > 1 || (drumId || null) !== knownDrums[0]?.drumId;
  const isInvalid = rows.some(({ typed }) => readDecimal(typed, MARKER_LIMITS) === 'invalid');
  const length = cableMarkerLength({
    ends: rows.map(({ end, typed }) => ({ ...end, marker: parseMarkerValue(typed) })),
  });
  // Text that is no valid marker counts as edited in itself. `isSaved` stays false because a
  // complete save closes the dialog.
  const form: FormState = {
    key: useId(),
    isEdited: isDrumTouched || isInvalid || rows.some((row) => !row.isSaved && isTouched(row)),
    isSaving,
    isSaved: false,
    canSend: !isInvalid,
    error,
    submit,
    reload() {
      reset();
      setRows(ends.map((end) => openRow(end, locale)));
      setDrumId(textOrEmpty(currentDrumId));
      setKnownDrums([{ drumId: currentDrumId }]);
    },
  };

  function changeRow(endId: string, change: Partial<Row>) {
    setRows((current) => current.map((row) => (row.end.id === endId ? { ...row, ...change } : row)));
  }

  /** One end after the other; the first that goes takes the new drum along. */
  async function saveChanges() {
    let isDrumSent = false;
    // `rows`, `drumId` and `knownDrums` are those of the render that began the save, but the ends
    // and the stored drum are read anew in each round. An earlier `onSave` may have changed them,
    // and the next end must go out in its current version.
    for (const row of rows) {
      const { ends: currentEnds, currentDrumId: storedDrumId, onSave } = latest.current;
      const chosenDrumId = drumId || null;
      // False if the chosen drum is already stored, for instance by an earlier attempt that seemed
      // to fail.
      const carriesDrum = !isDrumSent && isDrumTouched && chosenDrumId !== storedDrumId;
      const isLast = row === rows.at(-1);
      // An untouched end is sent only if it is the last and the drum has not gone yet. If just the
      // drum changes, A is skipped and B takes it along with its own values as they were.
      if (row.isSaved || !(isTouched(row) || (isLast && carriesDrum))) continue;

      const end = currentEnds.find(({ id }) => id === row.end.id);
      const isDrumKnown = !carriesDrum || isKnownState({ drumId: storedDrumId }, knownDrums);
      // The stored state must be one that this dialog has read or sent. Opened at 100 with 120
      // sent, both 100 and 120 pass, while 130 came from elsewhere and stops the save.
      if (!end || !isKnownState(stateOf(end), row.known) || !isDrumKnown) {
        throw new ApiError(409, 'STALE_WRITE');
      }
      const typed = typedState(row);
      // Noted before the request, so that if its answer is lost, the stored value is not mistaken
      // for a colleague's change.
      changeRow(end.id, { known: [...row.known, typed] });
      if (carriesDrum) {
        setKnownDrums([...knownDrums, { drumId: chosenDrumId }]);
        await onSave(end, typed.marker, typed.label, chosenDrumId);
        isDrumSent = true;
      } else {
        await onSave(end, typed.marker, typed.label);
      }
      changeRow(end.id, { isSaved: true });
    }
  }

  async function submit() {
    if (disabled || isInvalid) return;
    // `save` gives a falsy result on failure, which keeps the dialog open with its error.
    if (await save(saveChanges)) onClose();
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
          onChange={setDrumId}
          testId="cable-drum-select"
        />
      )}
      {rows.map(({ end, typed, label, isSaved }) => (
        <fieldset key={end.id} className="stack" disabled={isSaved}>
          <DecimalField
            label={end.side === 'A' ? t('offlineField.markerStart') : t('offlineField.markerEnd')}
            value={typed}
            onChange={(text) => changeRow(end.id, { typed: text })}
            limits={MARKER_LIMITS}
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
        <b>{length === null ? t('notSpecified') : `${formatReading(length, locale)} ${t('meterUnit')}`}</b>
      </p>
    </VersionedForm>
  );
}

/**
 * The part of an end that is compared to tell whether it has changed.
 */
type EndState = { readonly marker: number | null; readonly label: boolean };

interface Row {
  /** As it was when the dialog opened. */
  readonly end: MeteredCableEnd;
  readonly typed: string;
  readonly label: boolean;
  /** What the dialog has read, and then what it has sent. */
  readonly known: readonly EndState[];
  readonly isSaved: boolean;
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
  // A label that was never recorded counts as not installed, so an unticked box is no change.
  return { marker: markerNumber(end), label: end.physicalLabelInstalled ?? false };
}

function typedState({ typed, label }: Row): EndState {
  return { marker: parseMarkerValue(typed), label };
}

function isTouched(row: Row): boolean {
  // After a first send the row stays touched. If 120 was sent and 100 is typed back, 100 must go
  // out again, since 120 may have been stored.
  return row.known.length > 1 || !isKnownState(typedState(row), row.known);
}

/** The props as last drawn, for a save that goes on while they change. */
function useLatest<Value>(value: Value) {
  const latest = useRef(value);
  // Without a dependency list this runs after each commit, so event handlers and running saves
  // find the props of the last finished render.
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
