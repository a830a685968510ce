/*
 * Lets the user pick one cable from a list and record its drum, the markers of sides A and B, and
 * its labels. A single `CableLengthEntry` holds the cable's row and what was typed for it:
 * `choose` replaces it, `change` edits it, and `submit` compares it with the cable's present row,
 * marks it as sent, awaits `onSave` and marks it as saved. As long as no rows have come there is
 * no entry, and a notice takes the place of the form.
 */
import { useContext, useId, useState } from 'react';
import { ApiError } from '../core/api/ApiError.ts';
import { formatReading, markerDifference, readDecimal } from '../core/display/decimals.ts';
import { DecimalField } from '../core/ui/DecimalField.tsx';
import { Modal } from '../core/ui/Modal.tsx';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { useTexts } from '../translations/useTexts.ts';
import { CableDrumSelect } from './CableDrumSelect.tsx';
import { cableEndBySide, cableMarkerLength, MARKER_LIMITS, parseMarkerValue } from './cableEnds.ts';
import {
  type CableLengthEnd,
  type CableLengthEntry,
  type CableLengthRow,
  type CableLengthSave,
  hasUnsavedLength,
  markAsSaved,
  markAsSent,
  openCableLength,
  prepareCableLengthSave,
} from './cableLengthEntry.ts';
import { LeaveGuardContext } from './LeaveGuardContext.ts';
import { SaveActions } from './SaveActions.tsx';
import type { CableDrum } from './sortCableDrums.ts';
import { useSingleSave } from './useSingleSave.ts';
import './editing.css';

/**
 * `End` is the caller's own type of cable end, which `onSave` gets back unchanged in type.
 */
export interface CableLengthProps<End extends CableLengthEnd> {
  readonly rows: readonly CableLengthRow<End>[];
  readonly drums: readonly CableDrum[];
  readonly disabled: boolean;
  /** Done when the screen shows what was saved. */
  readonly onSave: (save: CableLengthSave<End>) => Promise<unknown>;
}

interface Props<End extends CableLengthEnd> extends CableLengthProps<End> {
  readonly onClose: () => void;
}

export function CableLengthDialog<End extends CableLengthEnd>(props: Props<End>) {
  const { rows, drums, disabled, onSave, onClose } = props;
  const { t, locale } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const [entry, setEntry] = useState<CableLengthEntry>();
  const [isSavedNoticeShown, setIsSavedNoticeShown] = useState(false);
  const { isSaving, error, save, clearError } = useSingleSave();
  const isUnsaved = entry !== undefined && hasUnsavedLength(entry);
  useDirtyFlag(useId(), isUnsaved);

  // The cable as the props have it now, while `entry.row` is the row that the entry carries. It is
  // undefined once the cable has left the list.
  const cable = rows.find(({ id }) => id === entry?.row.id);

  // The rows may come only after the dialog has opened.
  const firstRow = rows.find((row) => cableMarkerLength(row) === null) ?? rows[0];
  // Opens the first cable without a length, or else the first of all: with lengths 250, none and
  // none it is the second. Setting state while rendering makes React start over with the entry in
  // place, and the check for `entry` keeps this from repeating. Later changes of the rows
  // therefore leave the typed values alone.
  if (!entry && firstRow) setEntry(openCableLength(firstRow, locale));

  /** Another cable's values take the place of what is typed. */
  function choose(cableId: string) {
    const row = rows.find(({ id }) => id === cableId);
    if (!row) return;
    // Kept as a function so that it can be handed to `askBefore` or run at once. It also clears
    // the notice and the error, which belong to the cable that is being left.
    const step = () => {
      setEntry(openCableLength(row, locale));
      setIsSavedNoticeShown(false);
      clearError();
    };
    // What else is unsaved on the page stays there.
    if (isUnsaved) askBefore(step);
    else step();
  }

  function change(fields: Partial<CableLengthEntry>) {
    // Builds on the latest entry, so that changes in quick succession don't undo each other. The
    // notice goes because the fields no longer show what was saved.
    setEntry((current) => current && { ...current, ...fields });
    setIsSavedNoticeShown(false);
  }

  async function submit() {
    // Compares the entry with the present row, so a cable that has left the list is passed as
    // undefined.
    const prepared = entry && prepareCableLengthSave(entry, cable);
    if (!prepared || prepared === 'invalid' || disabled) return;
    // A stale entry throws inside the callback, so that `useSingleSave` handles it like a failure
    // of `onSave`. An unchanged one returns early and counts as saved, without a call to `onSave`.
    // The entry is marked as sent before the wait, so the mark is there even if `onSave` then
    // fails.
    const isSaved = await save(async () => {
      if (prepared === 'stale') throw new ApiError(409, 'STALE_WRITE');
      if (prepared === 'unchanged') return;
      setEntry(markAsSent(entry));
      await onSave(prepared);
    });
    // After a failure the entry stays as it is, with the typed values, and `error` is shown beside
    // the buttons.
    if (!isSaved) return;
    // `entry` is still the one from the render in which the save began. The fields are disabled
    // while saving, so no typing is lost by building on it.
    setEntry(markAsSaved(entry));
    setIsSavedNoticeShown(true);
  }

  // Must stay below the hooks, since React needs the same hooks in the same order on each render.
  if (!entry) return <NoCablesDialog onClose={onClose} />;
  const isInvalid = [entry.typedA, entry.typedB].some(
    (typed) => readDecimal(typed, MARKER_LIMITS) === 'invalid',
  );
  // Worked out from the typed text, so the length follows the typing before anything is saved.
  const length = markerDifference(parseMarkerValue(entry.typedA), parseMarkerValue(entry.typedB));
  // Prefers the present row, so that a new name or pending state shows at once, and falls back to
  // the entry's row if the cable is gone.
  const { directionLabel, cableName, rezizCount, hasPendingOffline } = cable ?? entry.row;

  return (
    <Modal
      title={t('materials.muffeCableLength.modalTitle')}
      onClose={onClose}
      busy={isSaving}
      onSubmit={submit}
      closeLabel={t('materials.muffeCableLength.close')}
      closeTestId="muffe-cable-length-close"
      testId="muffe-cable-length-modal"
      actions={
        <SaveActions
          isSaving={isSaving}
          canSave={!disabled && !isInvalid}
          onCancel={onClose}
          saveTestId="muffe-cable-length-save"
          error={error}
          notice={
            isSavedNoticeShown && (
              <p role="status" className="done-note" data-testid="muffe-cable-length-saved">
                {t('materials.muffeCableLength.savedNotice')}
              </p>
            )
          }
        />
      }
    >
      <label>
        {t('materials.muffeCableLength.directionLabel')}
        <select
          value={entry.row.id}
          disabled={isSaving}
          onChange={({ target }) => choose(target.value)}
          data-testid="muffe-cable-direction-select"
        >
          {rows.map((row) => (
            <option key={row.id} value={row.id}>
              {describeRow(row)}
            </option>
          ))}
        </select>
      </label>
      <p className="soft" data-testid="muffe-cable-direction-summary">
        <b>{directionLabel}</b> {cableName}
        {rezizCount !== null && ` · ${rezizCount}F`}
        {hasPendingOffline && ` · ${t('compactWork.pending')}`}
      </p>
      <fieldset className="stack" disabled={isSaving}>
        <CableDrumSelect
          drums={drums}
          rezizCount={rezizCount}
          currentDrumId={entry.row.cableDrumId}
          value={entry.drumId}
          onChange={(drumId) => change({ drumId })}
          testId="muffe-cable-drum-select"
        />
        <DecimalField
          label={t('materials.muffeCableLength.sideA')}
          hint={cableEndBySide(entry.row, 'A')?.endpointLabel ?? undefined}
          value={entry.typedA}
          onChange={(typedA) => change({ typedA })}
          limits={MARKER_LIMITS}
          testId="muffe-cable-marker-a"
        />
        <DecimalField
          label={t('materials.muffeCableLength.sideB')}
          hint={cableEndBySide(entry.row, 'B')?.endpointLabel ?? undefined}
          value={entry.typedB}
          onChange={(typedB) => change({ typedB })}
          limits={MARKER_LIMITS}
          testId="muffe-cable-marker-b"
        />
        <p data-testid="muffe-cable-calculated-length">
          {t('materials.muffeCableLength.calculatedLength')}:{' '}
          <b>{length === null ? t('notSpecified') : inMetres(length)}</b>
        </p>
        <CableLabelCheckbox entry={entry} onChange={(label) => change({ label })} />
      </fieldset>
    </Modal>
  );

  function inMetres(reading: string) {
    return `${formatReading(reading, locale)} ${t('meterUnit')}`;
  }

  // The length comes from the stored row, not from what is being typed. A row "North" with cable
  // "K1", 24 fibres and no length reads "North · K1 (24F) — " and then the text for an empty one;
  // a cable name equal to the direction is left out.
  function describeRow(row: CableLengthRow) {
    const name = row.cableName === row.directionLabel ? '' : ` · ${row.cableName}`;
    const fibres = row.rezizCount === null ? '' : ` (${row.rezizCount}F)`;
    const length = cableMarkerLength(row);
    const state =
      length === null
        ? t('materials.muffeCableLength.optionEmpty')
        : t('materials.muffeCableLength.optionFilled', {
            meters: formatReading(length, locale),
            unit: t('meterUnit'),
          });
    return `${row.directionLabel}${name}${fibres} — ${state}`;
  }
}

/** One box for both ends: ticked when both have their label, mixed when one has. */
function CableLabelCheckbox({
  entry,
  onChange,
}: {
  readonly entry: CableLengthEntry;
  readonly onChange: (isInstalled: boolean) => void;
}) {
  const { t } = useTexts();
  // Null or undefined counts as not installed.
  const installed = entry.row.ends.map((end) => end.physicalLabelInstalled === true);
  // `entry.label` is undefined until the user ticks the box. Ends with true and false then give a
  // mixed, unticked box; after a click the chosen value stands for both ends and the box is no
  // longer mixed.
  const isMixed = entry.label === undefined && installed.includes(true) && installed.includes(false);
  return (
    <label>
      <input
        type="checkbox"
        ref={(box) => {
          // The mixed state has no HTML attribute and must be set on the element. As this ref is a
          // new function on each render, React calls it again each time, which keeps the state
          // current; it passes null when the box goes away.
          if (box) box.indeterminate = isMixed;
        }}
        checked={entry.label ?? (installed.includes(true) && !installed.includes(false))}
        onChange={({ target }) => onChange(target.checked)}
        data-testid="muffe-cable-label-installed"
      />
      {t('cableLabelInstalled')}
    </label>
  );
}

/**
 * Uses the title and test ids of the full dialog, so that it is found and closed in the same way,
 * but has nothing to submit.
 */
function NoCablesDialog({ onClose }: { readonly onClose: () => void }) {
  const { t } = useTexts();
  const close = t('materials.muffeCableLength.close');
  return (
    <Modal
      title={t('materials.muffeCableLength.modalTitle')}
      onClose={onClose}
      closeLabel={close}
      closeTestId="muffe-cable-length-close"
      testId="muffe-cable-length-modal"
      actions={
        <button type="button" onClick={onClose}>
          {close}
        </button>
      }
    >
      <p data-testid="muffe-cable-length-empty">{t('materials.muffeCableLength.emptyCablesHint')}</p>
    </Modal>
  );
}
