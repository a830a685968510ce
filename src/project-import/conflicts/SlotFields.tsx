import {
  type ConflictSet,
  type FreeEvsSlot,
  ImportPopSpliceStatus,
  type UniversalConflict,
} from '../../core/contracts/importWorkbook.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CableSelect } from '../shared/CableSelect.tsx';
import { hkBdLimits } from '../shared/hkBdLimits.ts';
import { isOfOtherCable, listPopCables, type SlotRow } from './describeDecision.ts';

interface Props {
  readonly conflict: UniversalConflict;
  readonly set: ConflictSet;
  /** Free positions by `evsSlotKey`. */
  readonly slots: ReadonlyMap<string, FreeEvsSlot>;
  readonly rows: readonly SlotRow[];
  readonly onEdit: (tube: number, change: Partial<SlotRow>) => void;
  /** Whether a chosen position belongs to another cable, so that the user has to confirm it. */
  readonly needsConfirmation: boolean;
  readonly isConfirmed: boolean;
  readonly onConfirm: (isConfirmed: boolean) => void;
}

/** Fields to choose the free EVS position that each tube is spliced onto. */
export function SlotFields(props: Props) {
  const { conflict, set, slots, rows, onEdit, needsConfirmation, isConfirmed, onConfirm } = props;
  const { t } = useTexts();
  if (slots.size === 0) return <p role="alert">{t('projectImport.conflicts.noFreeEvsSlots')}</p>;
  const cables = listPopCables(set).map(({ id, designation, rezizCount }) => ({
    id,
    label: `${designation} (${rezizCount}F)`,
  }));

  function describeSlot(slot: FreeEvsSlot, cableId: string): string {
    const { evsNumber, cassetteNumber, positionCode, rezizStart, rezizEnd } = slot;
    const place = `EVS ${evsNumber} · C${cassetteNumber} · Pos. ${positionCode} (${rezizStart}–${rezizEnd})`;
    if (!isOfOtherCable(slot, cableId)) return place;
    const others = (slot.occupiedByCables ?? slot.occupiedByCableIds ?? []).join(', ');
    return `${place} · ${t('projectImport.conflicts.crossCableSlotTag', { cables: others })}`;
  }

  return (
    <>
      {rows.map((row) => (
        <fieldset key={row.tube} className="import-slot" aria-label={`HK-Bd ${row.tube}`}>
          <CableSelect
            label={t('projectImport.conflicts.fieldCable')}
            value={row.cableId}
            cables={cables}
            otherLabel={conflict.cableLabel}
            onChange={(cableId) => onEdit(row.tube, { cableId })}
          />
          <DecimalField
            label="HK-Bd"
            limits={hkBdLimits}
            value={row.hkBd}
            onChange={(hkBd) => onEdit(row.tube, { hkBd })}
          />
          <label>
            {t('projectImport.conflicts.evsFreeSlot')}
            <select
              value={slots.has(row.slot) ? row.slot : ''}
              onChange={({ target }) => onEdit(row.tube, { slot: target.value })}
            >
              <option value="">—</option>
              {[...slots].map(([key, slot]) => (
                <option key={key} value={key}>
                  {describeSlot(slot, row.cableId)}
                </option>
              ))}
            </select>
          </label>
          <label>
            {t('projectImport.conflicts.reserveStatusLabel')}
            <select
              required
              aria-invalid={row.reserveStatus === null}
              value={row.reserveStatus ?? ''}
              onChange={({ target }) =>
                onEdit(row.tube, { reserveStatus: ImportPopSpliceStatus.parse(target.value) })
              }
            >
              {row.reserveStatus === null && <option value="">—</option>}
              {ImportPopSpliceStatus.options.map((status) => (
                <option key={status}>{status}</option>
              ))}
            </select>
          </label>
        </fieldset>
      ))}
      {needsConfirmation && (
        <div className="work-warning">
          <p>{t('projectImport.conflicts.crossCableEvsWarning')}</p>
          <label>
            <input
              type="checkbox"
              checked={isConfirmed}
              onChange={({ target }) => onConfirm(target.checked)}
            />
            <span>{t('projectImport.conflicts.confirmUnverifiedEvsLabel')}</span>
          </label>
        </div>
      )}
    </>
  );
}
