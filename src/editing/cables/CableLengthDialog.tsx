import { useContext, useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { formatReading, markerDifference } from '../../core/display/decimals.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { Modal } from '../../core/ui/Modal.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { DraftStoreContext } from '../forms/DraftStoreContext.ts';
import { LeaveGuardContext } from '../forms/LeaveGuardContext.ts';
import { useVersionedForm } from '../forms/useVersionedForm.ts';
import { VersionedForm } from '../forms/VersionedForm.tsx';
import { useSingleSave } from '../writing/useSingleSave.ts';
import { CableDrumSelect } from './CableDrumSelect.tsx';
import {
  cableEndBySide,
  cableMarkerLength,
  MARKER_LIMITS,
  type MeteredCableEnd,
  parseMarkerValue,
} from './cableEnds.ts';
import {
  type CableLengthRow,
  type CableLengthSave,
  CableLengthValues,
  prepareCableLengthSave,
  readCableLength,
} from './cableLengthEntry.ts';
import type { OfferedDrum } from './sortCableDrums.ts';
import '../editing.css';

export interface CableLengthProps<End extends MeteredCableEnd> {
  readonly rows: readonly CableLengthRow<End>[];
  readonly drums: readonly OfferedDrum[];
  readonly disabled: boolean;
  /** Resolves when the screen shows what was saved. */
  readonly onSave: (save: CableLengthSave<End>) => Promise<unknown>;
}

interface Props<End extends MeteredCableEnd> extends CableLengthProps<End> {
  readonly onClose: () => void;
}

export function CableLengthDialog<End extends MeteredCableEnd>(props: Props<End>) {
  // The rows may still be loading when the dialog opens. The form needs at least one.
  const { rows, onClose } = props;
  const drafts = useContext(DraftStoreContext);
  const begun = rows.find((row) => drafts?.dirty.get(nameDraft(row)));
  const first = begun ?? rows.find((row) => cableMarkerLength(row) === null) ?? rows[0];
  return first ? <LengthForm {...props} first={first} /> : <NoCablesDialog onClose={onClose} />;
}

interface FormProps<End extends MeteredCableEnd> extends Props<End> {
  readonly first: CableLengthRow<End>;
}

function LengthForm<End extends MeteredCableEnd>(props: FormProps<End>) {
  const { rows, drums, disabled, onSave, onClose } = props;
  const { t, locale } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const [chosen, setChosen] = useState(props.first);
  const [sent, setSent] = useState<CableLengthValues>();
  const current = rows.find(({ id }) => id === chosen.id);
  const cable = current ?? chosen;
  const write = useSingleSave(
    () => sent !== undefined && prepareCableLengthSave(sent, cable) === 'unchanged',
  );
  const form = useVersionedForm({
    values: readCableLength(cable),
    numbers: { markerA: MARKER_LIMITS, markerB: MARKER_LIMITS },
    version: 'none',
    place: (['A', 'B'] as const).map((side) => cableEndBySide(cable, side)?.endpointId).join(),
    contract: CableLengthValues,
    keptAs: nameDraft(cable),
    write,
    send(values, then) {
      setSent(values);
      void write.save(async () => {
        const changes = prepareCableLengthSave(values, cable);
        if (!current || changes === 'incomplete') throw new ApiError(409, 'STALE_WRITE');
        if (changes !== 'unchanged') await onSave(changes);
      }, then);
    },
  });
  const { labelA, labelB, drumId } = form.values;
  const length = markerDifference(
    parseMarkerValue(form.values.markerA),
    parseMarkerValue(form.values.markerB),
  );

  /** Replaces the typed values by those of another cable. Keeps all other unsaved input on the page. */
  function choose(cableId: string) {
    const row = rows.find(({ id }) => id === cableId);
    if (!row) return;
    askBefore(() => {
      form.discard();
      setChosen(row);
    }, form.isEdited);
  }

  return (
    <VersionedForm
      form={form}
      dialog={{
        title: t('materials.muffeCableLength.modalTitle'),
        onClose,
        closeLabel: t('materials.muffeCableLength.close'),
        closeTestId: 'muffe-cable-length-close',
        testId: 'muffe-cable-length-modal',
      }}
      canSave={!disabled}
      saveTestId="muffe-cable-length-save"
      savedText={t('materials.muffeCableLength.savedNotice')}
      savedTestId="muffe-cable-length-saved"
    >
      <label>
        {t('materials.muffeCableLength.directionLabel')}
        <select
          value={cable.id}
          onChange={({ target }) => choose(target.value)}
          data-testid="muffe-cable-direction-select"
        >
          {!current && (
            <option value={cable.id}>{`${cable.directionLabel} · ${t('planningFlow.missingCable')}`}</option>
          )}
          {rows.map((row) => (
            <option key={row.id} value={row.id}>
              {describeRow(row)}
            </option>
          ))}
        </select>
      </label>
      <p className="soft" data-testid="muffe-cable-direction-summary">
        <b>{cable.directionLabel}</b> {cable.cableName}
        {cable.rezizCount !== null && ` · ${cable.rezizCount}F`}
        {cable.hasPendingOffline && ` · ${t('compactWork.pending')}`}
      </p>
      <CableDrumSelect
        drums={drums}
        rezizCount={cable.rezizCount}
        currentDrumId={cable.cableDrumId}
        value={drumId}
        onChange={(next) => form.change({ drumId: next })}
        testId="muffe-cable-drum-select"
      />
      <DecimalField
        label={t('materials.muffeCableLength.sideA')}
        hint={cableEndBySide(cable, 'A')?.endpointLabel}
        {...form.number('markerA')}
        testId="muffe-cable-marker-a"
      />
      <DecimalField
        label={t('materials.muffeCableLength.sideB')}
        hint={cableEndBySide(cable, 'B')?.endpointLabel}
        {...form.number('markerB')}
        testId="muffe-cable-marker-b"
      />
      <p data-testid="muffe-cable-calculated-length">
        {t('materials.muffeCableLength.calculatedLength')}:{' '}
        <b>{length === null ? t('meterNotSpecified') : inMetres(length)}</b>
      </p>
      <label>
        <input
          type="checkbox"
          // One checkbox for both ends. It is indeterminate if only one end has its label.
          ref={(box) => {
            if (box) box.indeterminate = labelA !== labelB;
          }}
          checked={labelA && labelB}
          onChange={({ target }) => form.change({ labelA: target.checked, labelB: target.checked })}
          data-testid="muffe-cable-label-installed"
        />
        {t('cableLabelInstalled')}
      </label>
    </VersionedForm>
  );

  function inMetres(reading: string) {
    return formatMetres(reading);
  }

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

function nameDraft({ id }: Pick<CableLengthRow, 'id'>): string {
  return `cable-length:${id}`;
}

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
