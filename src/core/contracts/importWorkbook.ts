import { z } from 'zod';
import { asItComes } from './asItComes.ts';
import type { PositionCode } from './enumerations.ts';
import { text, trimmedText } from './fields.ts';
import { CassetteNumber, type ImportPhysicalType } from './importModel.ts';
import { ImportSession } from './projectImports.ts';

/** The workbook of an import as it can be mended: its rows, the conflicts in it, and what was changed. */

/** What a correction was made on. The service refuses it once that has changed. */
export const EditedState = z.strictObject({ expectedVersion: z.int(), expectedModelHash: z.string() });
export type EditedState = z.infer<typeof EditedState>;

const column = z.string().regex(/^[A-Z]$/);
const cellText = text(0, 4000);
const reason = trimmedText(3, 500);

export const CellEdit = z.strictObject({
  sheet: z.string(),
  /** As the sheet counts it: the first row holds the headers. */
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
  /** By column letter. */
  cells: z.record(column, cellText),
  reason,
});
export type AddedRowInput = z.infer<typeof AddedRowInput>;

export const RemovedRowInput = EditedState.extend({ sheet: z.string(), row: z.int().min(2) });
export type RemovedRowInput = z.infer<typeof RemovedRowInput>;

/** A row of the workbook with its corrections. */
export interface ExcelRow {
  readonly row: number;
  /** By column letter. */
  readonly cells: Readonly<Record<string, string>>;
}

export const ExcelRowPage = z.object({
  rows: z.array(asItComes<ExcelRow>()),
  /** By column letter. */
  headers: z.record(z.string(), z.string()),
  /** In the order in which they are shown. */
  editableColumns: z.array(z.string()),
  corrections: z.array(asItComes<CellEdit & { readonly originalValue: string }>()),
  suggestions: z.array(asItComes<Pick<CellEdit, 'row' | 'column' | 'value'>>()),
  addedRows: z.array(z.object({ row: z.int() })),
  /** What an id names, by that id. */
  referenceLabels: z.record(z.string(), z.string()),
  totalRows: z.int(),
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

/** Something in a workbook that somebody has to decide. */
export interface UniversalConflict {
  readonly conflictId: string;
  readonly objectLabel: string;
  readonly address?: string;
  readonly category: string;
  readonly deferred?: { readonly reason: string };
  readonly cableLabel?: string;
  readonly cableId?: string;
  /** Numbers of HK-Bd. */
  readonly tubes: readonly number[];
  readonly originalValue: string;
  readonly problemCode: string;
  readonly problemDetail: string;
  readonly technicalIds: readonly string[];
  readonly sourceRows: readonly {
    readonly sheet: string;
    readonly row: number;
    readonly column?: string;
    readonly currentValue: string;
  }[];
  readonly allowedActions: readonly DecisionKind[];
  readonly suggestedReserveStatus: ImportPopSpliceStatus;
}

/** A free position of an EVS. */
export interface FreeEvsSlot {
  readonly popId: string;
  readonly evsId: string;
  readonly evsNumber: number;
  readonly cassetteNumber: CassetteNumber;
  readonly positionCode: PositionCode;
  readonly rezizStart: number;
  readonly rezizEnd: number;
  /** The cables that it belongs to by the documents. */
  readonly occupiedByCableIds?: readonly string[];
  readonly occupiedByCables?: readonly string[];
}

export interface CatalogCable {
  readonly id: string;
  readonly designation: string;
  readonly rezizCount: number;
  /** It reaches the POP. */
  readonly isPopCable: boolean;
}

export interface DetectedPop {
  readonly id: string;
  readonly number: string;
  readonly physicalType: ImportPhysicalType;
  readonly address?: string;
}

export const ConflictSet = z.object({
  isUniversal: z.boolean(),
  /** The workbook names more than one POP, which a project can't have. */
  multiPopBlocked: z.boolean(),
  detectedPops: z.array(asItComes<DetectedPop>()),
  singlePopLabel: z.string().optional(),
  singlePopId: z.string().optional(),
  summary: z.object({ totalConflicts: z.int(), freeEvsSlotCount: z.int() }),
  conflicts: z.array(asItComes<UniversalConflict>()),
  freeEvsSlots: z.array(asItComes<FreeEvsSlot>()),
  cablesCatalog: z.array(asItComes<CatalogCable>()),
});
export type ConflictSet = Readonly<z.infer<typeof ConflictSet>>;

const decision = { ...EditedState.shape, conflictId: z.string(), objectLabel: z.string(), reason };

/** A tube to be spliced onto a free position. */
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
    /** A position that belongs to another cable was chosen knowingly. */
    confirmUnverifiedEvsChange: z.literal(true).optional(),
  }),
  z.strictObject({
    actionKind: z.literal('EDIT_VALUES'),
    ...decision,
    edits: z.array(CellEdit).min(1),
    /** What depends on the value at the POP changes along. */
    syncDependentPopEvs: z.boolean(),
  }),
  z.strictObject({ actionKind: z.literal('DEFER_REVIEW'), ...decision }),
]);
export type ConflictDecision = z.infer<typeof ConflictDecision>;

export const RevalidationResult = z.object({
  canApply: z.boolean(),
  resolvedErrorsCount: z.int(),
  errorCount: z.int(),
  warningCount: z.int(),
  newErrorsCount: z.int(),
});
export type RevalidationResult = Readonly<z.infer<typeof RevalidationResult>>;

export const ConflictAnswer = z.object({
  conflicts: ConflictSet,
  revalidationResult: RevalidationResult,
  session: ImportSession,
});
export type ConflictAnswer = Readonly<z.infer<typeof ConflictAnswer>>;

/** One change of the workbook, in whichever panel it was made. */
export interface RevisionHistoryEntry {
  readonly id: string;
  readonly actionKind?: DecisionKind;
  /** Told where there is no `actionKind`. */
  readonly action: string;
  readonly verificationLevel?: string;
  readonly objectLabel?: string;
  readonly actor?: { readonly name: string; readonly login: string };
  readonly createdAt: string;
  readonly reason?: string;
  readonly changes: readonly {
    readonly sheet?: string;
    readonly row?: number;
    readonly field?: string;
    readonly oldValue: string;
    readonly newValue: string;
  }[];
  readonly revalidationResult?: { readonly previousErrorCount: number; readonly errorCount: number };
}

export const RevisionHistory = z.object({ entries: z.array(asItComes<RevisionHistoryEntry>()) });
export type RevisionHistory = Readonly<z.infer<typeof RevisionHistory>>;
