import { z } from 'zod';
import {
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  stringOrEmpty,
} from './answerFields.ts';
import { PositionCode } from './enumerations.ts';
import { text, trimmedText } from './fields.ts';
import { CassetteNumber, ImportPhysicalType } from './importModel.ts';
import { ImportSession } from './projectImports.ts';
import { toPlainText } from './toPlainText.ts';

/* The workbook of an import, which users can correct: its rows, its conflicts and the history of its changes. */

/** The state that a correction is based on. The server refuses the correction if the import has changed since. */
export const EditedState = z.strictObject({ expectedVersion: z.int(), expectedModelHash: z.string() });
export type EditedState = z.infer<typeof EditedState>;

const column = z.string().regex(/^[A-Z]$/);
/** Normalized in the same way as the cells of an uploaded workbook. */
const cellText = text(0, 4000).overwrite(toPlainText);
const reason = trimmedText(3, 500);

export const CellEdit = z.strictObject({
  sheet: z.string(),
  /** Row number in the sheet. Row 1 contains the headers. */
  row: z.int().min(2),
  column,
  value: cellText,
});
export type CellEdit = Readonly<z.infer<typeof CellEdit>>;

export const ExcelCorrectionInput = EditedState.extend({
  ...CellEdit.shape,
  panelNumber: z.int().min(1).optional(),
  reason: trimmedText(1, 500).optional(),
});
export type ExcelCorrectionInput = z.infer<typeof ExcelCorrectionInput>;

export const ExcelBatchInput = EditedState.extend({ edits: z.array(CellEdit).min(1), reason });
export type ExcelBatchInput = z.infer<typeof ExcelBatchInput>;

export const AddedRowInput = EditedState.extend({
  sheet: z.string(),
  /** Cell texts by column letter. */
  cells: z.record(column, cellText),
  reason,
});
export type AddedRowInput = z.infer<typeof AddedRowInput>;

export const RemovedRowInput = EditedState.extend({ sheet: z.string(), row: z.int().min(2) });
export type RemovedRowInput = z.infer<typeof RemovedRowInput>;

/** A row of the workbook, with its corrections applied. */
export const ExcelRow = z.object({
  row: numberOrZero,
  /** Cell texts by column letter. */
  cells: z.record(z.string(), stringOrEmpty).catch({}),
});
export type ExcelRow = Readonly<z.infer<typeof ExcelRow>>;

const changedCell = { row: numberOrZero, column: stringOrEmpty, value: stringOrEmpty };

export const ExcelRowPage = z.object({
  rows: listOrEmpty(ExcelRow),
  /** Headers by column letter. */
  headers: z.record(z.string(), stringOrEmpty).catch({}),
  /** In display order. */
  editableColumns: listOrEmpty(stringOrEmpty),
  corrections: listOrEmpty(z.object({ ...changedCell, originalValue: stringOrEmpty })),
  suggestions: listOrEmpty(z.object(changedCell)),
  addedRows: listOrEmpty(z.object({ row: numberOrZero })),
  /** Labels of the records that the cells refer to, by record id. */
  referenceLabels: z.record(z.string(), stringOrEmpty).catch({}),
  totalRows: numberOrZero,
});
export type ExcelRowPage = Readonly<z.infer<typeof ExcelRowPage>>;

export const DecisionKind = z.enum([
  'CONFIRM_EXISTING',
  'SET_RESERVE_NO_POP',
  'ASSIGN_POP_SPLICE',
  'EDIT_VALUES',
  'DEFER_REVIEW',
]);
export type DecisionKind = z.infer<typeof DecisionKind>;

export const ImportPopSpliceStatus = z.enum(['RESERVE', 'ACTIVE']);
export type ImportPopSpliceStatus = z.infer<typeof ImportPopSpliceStatus>;

/** A problem in a workbook that needs a user's decision. */
export const UniversalConflict = z.object({
  conflictId: z.string(),
  objectLabel: stringOrEmpty,
  address: looseOptional(z.string()),
  category: stringOrEmpty,
  deferred: looseOptional(z.object({ reason: stringOrEmpty })),
  cableLabel: looseOptional(z.string()),
  cableId: looseOptional(z.string()),
  /** HK-Bd numbers. */
  tubes: listOrEmpty(numberOrZero),
  originalValue: stringOrEmpty,
  problemCode: stringOrEmpty,
  problemDetail: stringOrEmpty,
  technicalIds: listOrEmpty(stringOrEmpty),
  sourceRows: listOrEmpty(
    z.object({
      sheet: stringOrEmpty,
      row: numberOrZero,
      column: looseOptional(z.string()),
      currentValue: stringOrEmpty,
    }),
  ),
  /** Values of `DecisionKind`. */
  allowedActions: listOrEmpty(stringOrEmpty),
  suggestedReserveStatus: looseNullable(ImportPopSpliceStatus),
});
export type UniversalConflict = Readonly<z.infer<typeof UniversalConflict>>;

/** A free position of an EVS. */
export const FreeEvsSlot = z.object({
  popId: stringOrEmpty,
  evsId: stringOrEmpty,
  evsNumber: numberOrZero,
  cassetteNumber: CassetteNumber,
  positionCode: PositionCode,
  rezizStart: numberOrZero,
  rezizEnd: numberOrZero,
  /** The cables that the position belongs to according to the documents. */
  occupiedByCableIds: looseOptional(listOrEmpty(stringOrEmpty)),
  occupiedByCables: looseOptional(listOrEmpty(stringOrEmpty)),
});
export type FreeEvsSlot = Readonly<z.infer<typeof FreeEvsSlot>>;

export const CatalogCable = z.object({
  id: stringOrEmpty,
  designation: stringOrEmpty,
  rezizCount: numberOrZero,
  /** Whether the cable reaches the POP. */
  isPopCable: flagOrFalse,
});
export type CatalogCable = Readonly<z.infer<typeof CatalogCable>>;

export const DetectedPop = z.object({
  id: stringOrEmpty,
  number: stringOrEmpty,
  physicalType: ImportPhysicalType.catch('POP'),
  address: looseOptional(z.string()),
});
export type DetectedPop = Readonly<z.infer<typeof DetectedPop>>;

export const ConflictSet = z.object({
  isUniversal: flagOrFalse,
  /** Whether the workbook names more than one POP, which a project can't have. */
  multiPopBlocked: flagOrFalse,
  detectedPops: listOrEmpty(DetectedPop),
  singlePopLabel: looseOptional(z.string()),
  singlePopId: looseOptional(z.string()),
  summary: partOrEmpty({ totalConflicts: numberOrZero, freeEvsSlotCount: numberOrZero }),
  conflicts: listOrEmpty(UniversalConflict),
  freeEvsSlots: listOrEmpty(FreeEvsSlot),
  cablesCatalog: listOrEmpty(CatalogCable),
});
export type ConflictSet = Readonly<z.infer<typeof ConflictSet>>;

const decision = { ...EditedState.shape, conflictId: z.string(), objectLabel: z.string(), reason };

/** A tube that is to be spliced onto a free EVS position. */
export const ImportPopSpliceAssignment = z.strictObject({
  spliceMapRow: z.int().optional(),
  popId: z.string(),
  evsId: z.string(),
  cassetteNumber: CassetteNumber,
  rezizStart: z.int(),
  rezizEnd: z.int(),
  cableId: z.string(),
  hkBd: z.int().min(1),
  reserveStatus: ImportPopSpliceStatus,
});
export type ImportPopSpliceAssignment = z.infer<typeof ImportPopSpliceAssignment>;

export const ConflictDecision = z.discriminatedUnion('actionKind', [
  z.strictObject({
    actionKind: z.literal('CONFIRM_EXISTING'),
    ...decision,
    targets: z
      .array(z.strictObject({ sheet: z.string(), row: z.int().min(2), column: column.optional() }))
      .min(1),
  }),
  z.strictObject({
    actionKind: z.literal('SET_RESERVE_NO_POP'),
    ...decision,
    spliceMapRows: z.array(z.int()),
    cableId: z.string(),
    tubes: z.array(z.int().min(1)).min(1),
  }),
  z.strictObject({
    actionKind: z.literal('ASSIGN_POP_SPLICE'),
    ...decision,
    assignments: z.array(ImportPopSpliceAssignment).min(1),
    /** Set if the user has knowingly chosen a position that belongs to another cable. */
    confirmUnverifiedEvsChange: z.literal(true).optional(),
  }),
  z.strictObject({
    actionKind: z.literal('EDIT_VALUES'),
    ...decision,
    edits: z.array(CellEdit).min(1),
    /** Whether values at the POP that depend on the edited cells change as well. */
    syncDependentPopEvs: z.boolean(),
  }),
  z.strictObject({ actionKind: z.literal('DEFER_REVIEW'), ...decision }),
]);
export type ConflictDecision = z.infer<typeof ConflictDecision>;

export const RevalidationResult = partOrEmpty({
  canApply: flagOrFalse,
  resolvedErrorsCount: numberOrZero,
  errorCount: numberOrZero,
  warningCount: numberOrZero,
  newErrorsCount: numberOrZero,
});
export type RevalidationResult = Readonly<z.infer<typeof RevalidationResult>>;

export const ConflictAnswer = z.object({
  conflicts: ConflictSet,
  revalidationResult: RevalidationResult,
  session: ImportSession,
});
export type ConflictAnswer = Readonly<z.infer<typeof ConflictAnswer>>;

/** One change of the workbook, in the history of its import. */
export const RevisionHistoryEntry = z.object({
  id: stringOrEmpty,
  /** A value of `DecisionKind`. */
  actionKind: looseOptional(z.string()),
  /** Describes the change if `actionKind` is missing. */
  action: stringOrEmpty,
  verificationLevel: looseOptional(z.string()),
  objectLabel: looseOptional(z.string()),
  actor: looseOptional(z.object({ name: stringOrEmpty, login: stringOrEmpty })),
  createdAt: stringOrEmpty,
  reason: looseOptional(z.string()),
  changes: listOrEmpty(
    z.object({
      sheet: looseOptional(z.string()),
      row: looseOptional(z.number()),
      field: looseOptional(z.string()),
      oldValue: stringOrEmpty,
      newValue: stringOrEmpty,
    }),
  ),
  revalidationResult: looseOptional(z.object({ previousErrorCount: numberOrZero, errorCount: numberOrZero })),
});
export type RevisionHistoryEntry = Readonly<z.infer<typeof RevisionHistoryEntry>>;

export const RevisionHistory = z.object({ entries: listOrEmpty(RevisionHistoryEntry) });
export type RevisionHistory = Readonly<z.infer<typeof RevisionHistory>>;
