import type {
  CatalogCable,
  ConflictDecision,
  ConflictSet,
  DecisionKind,
  EditedState,
  FreeEvsSlot,
  ImportPopSpliceAssignment,
  ImportPopSpliceStatus,
  UniversalConflict,
} from '../../core/contracts/importWorkbook.ts';
import { type DecimalLimits, readDecimal } from '../../core/display/decimals.ts';
import { isReason } from '../../editing/reason/isReason.ts';
import type { TextKey } from '../../translations/translate.ts';
import { evsSlotKey } from '../shared/evsSlotKey.ts';
import { hkBdLimits } from '../shared/hkBdLimits.ts';
import { SPLICE_SHEET_NAMES } from '../workbook/sheetNames.ts';

/** Input for splicing one of the conflict's tubes at the POP. */
export interface SlotRow {
  /** The tube's number in the conflict. It identifies the row, whatever the user enters in `hkBd`. */
  readonly tube: number;
  readonly spliceMapRow: number | undefined;
  readonly cableId: string;
  readonly hkBd: string;
  /** The `evsSlotKey` of the chosen position, or empty. */
  readonly slot: string;
  /** Null until the user chooses a status, if the service suggests none. */
  readonly reserveStatus: ImportPopSpliceStatus | null;
}

/** Input for all other parts of a decision. */
export interface DecisionFields {
  readonly reason: string;
  readonly isOtherCableConfirmed: boolean;
  readonly sheet: string;
  readonly row: string;
  readonly column: string;
  readonly value: string;
  readonly syncDependentPopEvs: boolean;
}

type WithoutState<Decision> = Decision extends unknown ? Omit<Decision, keyof EditedState> : never;
/** A decision without the state of the import that it is based on. */
export type DecisionDraft = WithoutState<ConflictDecision>;

export const sheetRowLimits: DecimalLimits = { min: 2, max: 1_048_576, places: 0 };

export function beginFields({ sourceRows: [first] }: UniversalConflict): DecisionFields {
  return {
    reason: '',
    isOtherCableConfirmed: false,
    sheet: first?.sheet || 'SpliceMap',
    row: first ? String(first.row) : '',
    column: first?.column || 'D',
    value: first?.currentValue ?? '',
    syncDependentPopEvs: true,
  };
}

/** Returns a row for each tube, with the free positions assigned in their order. */
export function beginSlotRows(conflict: UniversalConflict, set: ConflictSet): readonly SlotRow[] {
  const tubes = conflict.tubes.length > 0 ? conflict.tubes : [1];
  const mapRows = listSpliceMapRows(conflict);
  const cableId = conflict.cableId || listPopCables(set)[0]?.id || '';
  return [...new Set(tubes)].map((tube, at) => {
    const slot = set.freeEvsSlots[at];
    return {
      tube,
      // A tube that is listed twice has two rows in the workbook, so `at` would be wrong here.
      spliceMapRow: mapRows[tubes.indexOf(tube)],
      cableId,
      hkBd: String(tube),
      slot: slot ? evsSlotKey(slot) : '',
      reserveStatus: conflict.suggestedReserveStatus,
    };
  });
}

export function listPopCables({ cablesCatalog }: ConflictSet): readonly CatalogCable[] {
  return cablesCatalog.filter(({ isPopCable }) => isPopCable);
}

/** Whether the documents assign the position to other cables, but not to this one. */
export function isOfOtherCable({ occupiedByCableIds = [] }: FreeEvsSlot, cableId: string): boolean {
  return cableId !== '' && occupiedByCableIds.length > 0 && !occupiedByCableIds.includes(cableId);
}

export function takesOtherCablesSlot(rows: readonly SlotRow[], slots: ReadonlyMap<string, FreeEvsSlot>) {
  return rows.some(({ slot, cableId }) => {
    const chosen = slots.get(slot);
    return chosen !== undefined && isOfOtherCable(chosen, cableId);
  });
}

export function slotsByKey({ freeEvsSlots }: ConflictSet): ReadonlyMap<string, FreeEvsSlot> {
  return new Map(freeEvsSlots.map((slot) => [evsSlotKey(slot), slot]));
}

/** Returns the decision to send, or the key of the text that says what is missing. */
export function describeDecision(
  actionKind: DecisionKind,
  conflict: UniversalConflict,
  set: ConflictSet,
  fields: DecisionFields,
  slotRows: readonly SlotRow[],
): DecisionDraft | TextKey {
  if (!isReason(fields.reason)) return 'projectImport.conflicts.reasonMinError';
  const { conflictId, objectLabel, cableId, tubes } = conflict;
  const decision = { conflictId, objectLabel, reason: fields.reason.trim() };
  switch (actionKind) {
    case 'CONFIRM_EXISTING': {
      const targets = conflict.sourceRows
        .filter(({ sheet, row }) => sheet !== '' && row > 1)
        .map(({ sheet, row, column }) => ({ sheet, row, ...(column && { column }) }));
      if (targets.length === 0) return 'projectImport.conflicts.noTargetRows';
      return { actionKind, ...decision, targets };
    }
    case 'SET_RESERVE_NO_POP':
      if (!cableId || tubes.length === 0) return 'projectImport.conflicts.missingCableOrTubes';
      return {
        actionKind,
        ...decision,
        spliceMapRows: listSpliceMapRows(conflict),
        cableId,
        tubes: [...tubes],
      };
    case 'ASSIGN_POP_SPLICE': {
      const slots = slotsByKey(set);
      const assignments = slotRows.map((row) => describeAssignment(row, slots, set.singlePopId));
      if (!assignments.every((assignment) => assignment !== undefined)) {
        return 'projectImport.conflicts.incompleteEvsSelection';
      }
      const isConfirmed = takesOtherCablesSlot(slotRows, slots) && fields.isOtherCableConfirmed;
      return {
        actionKind,
        ...decision,
        assignments,
        ...(isConfirmed && { confirmUnverifiedEvsChange: true }),
      };
    }
    case 'EDIT_VALUES': {
      const { column, value, syncDependentPopEvs } = fields;
      const sheet = fields.sheet.trim();
      const row = readDecimal(fields.row, sheetRowLimits);
      if (sheet === '' || typeof row !== 'number' || !/^[A-T]$/.test(column)) {
        return 'projectImport.conflicts.invalidEditTarget';
      }
      return { actionKind, ...decision, edits: [{ sheet, row, column, value }], syncDependentPopEvs };
    }
    case 'DEFER_REVIEW':
      return { actionKind, ...decision };
  }
}

/** Undefined if the row is incomplete, for example because its position has been taken in the meantime. */
function describeAssignment(
  { spliceMapRow, cableId, hkBd, slot, reserveStatus }: SlotRow,
  slots: ReadonlyMap<string, FreeEvsSlot>,
  singlePopId = '',
): ImportPopSpliceAssignment | undefined {
  const chosen = slots.get(slot);
  const tube = readDecimal(hkBd, hkBdLimits);
  if (!chosen?.evsId || cableId === '' || typeof tube !== 'number' || !reserveStatus) return undefined;
  const { popId, evsId, cassetteNumber, rezizStart, rezizEnd } = chosen;
  return {
    ...(spliceMapRow !== undefined && { spliceMapRow }),
    popId: popId || singlePopId,
    evsId,
    cassetteNumber,
    rezizStart,
    rezizEnd,
    cableId,
    hkBd: tube,
    reserveStatus,
  };
}

function listSpliceMapRows({ sourceRows }: UniversalConflict): number[] {
  return sourceRows.filter(({ sheet }) => SPLICE_SHEET_NAMES.includes(sheet)).map(({ row }) => row);
}
