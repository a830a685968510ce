import type { TargetPlanStatus } from '../../src/core/contracts/importModel.ts';
import type {
  AppliedCounts,
  ConnectionReview,
  PopReview,
  ReviewAction,
} from '../../src/core/contracts/projectImports.ts';
import type { ColumnPlace, SheetName, Sheets } from './sheets.ts';
import type { WorkbookChange } from './workbookChanges.ts';

/** An import of a project. Its model, issues and preview aren't stored: they follow from its cells and changes. */
export interface ImportRecord {
  readonly id: string;
  readonly companyId: string;
  readonly createdAt: string;
  readonly createdById: string;
  updatedAt: string;
  /** Raised by everything that changes the import. */
  version: number;
  readonly source: ImportSource;
  /** In the order in which they were made. */
  readonly changes: ImportChange[];
  status: 'REVIEW' | 'APPROVED' | 'APPLIED' | 'FAILED' | 'CANCELLED';
  /** What was decided with the last approval. */
  approval: ImportApproval | null;
  /** The project that was created from it. */
  applied: { readonly projectId: string; readonly counts: AppliedCounts } | null;
  failureReason: string | null;
}

export interface ImportApproval {
  readonly warningsAcknowledged: boolean;
  readonly targetPlanStatus: TargetPlanStatus;
  /** Of a project of its own beside one that matches. */
  readonly projectName: string | null;
  /** What was approved: another model needs another approval. */
  readonly modelHash: string;
}

interface SourceFile {
  readonly fileName: string;
  /** In upper case. */
  readonly sha256: string;
  readonly byteCount: number;
}

/** What an uploaded workbook holds, put into the order of the template. Rows keep their numbers. */
export interface WorkbookContents {
  readonly sheets: Sheets;
  /** In the workbook's order. Those of the template are called as there, however the workbook writes them. */
  readonly sheetNames: readonly string[];
  /** Those that hold something, but aren't read. Each tells which sheet of the template it looks like, if any. */
  readonly unreadSheets: readonly UnreadSheet[];
  readonly formulaCells: number;
  /** What the workbook lacks of the template. */
  readonly missingSheets: readonly SheetName[];
  readonly missingColumns: readonly ColumnPlace[];
  /** Columns that the template doesn't have. They aren't read. */
  readonly unknownColumns: readonly { readonly sheet: SheetName; readonly header: string }[];
  /** Names that stand over several columns, with the rows in which these differ. The first column is read. */
  readonly repeatedColumns: readonly (ColumnPlace & { readonly rows: readonly number[] })[];
  /** Rows whose text is struck through. Earlier uploads don't tell them, nor the comments on cells. */
  readonly struckRows?: readonly { readonly sheet: SheetName; readonly rows: readonly number[] }[];
  readonly comments?: readonly { readonly sheet: SheetName; readonly count: number }[];
}

export interface UnreadSheet {
  readonly name: string;
  readonly isHidden: boolean;
  readonly model: SheetName | null;
}

/** The bytes of a PDF lie among the stored files, in the folder "imports" under the import's id. */
export type ImportSource =
  | (SourceFile & WorkbookContents & { readonly kind: 'EXCEL' })
  /** A plan that was read whole. `sample` names what was recognised in it. */
  | (SourceFile & { readonly kind: 'PDF'; readonly sample: 'concept'; readonly sheets: Sheets })
  | (SourceFile & { readonly kind: 'PARTIAL_PDF'; readonly sample: 'draft' });

/** Something that somebody has decided or corrected. */
export type ImportDecision =
  | { readonly kind: 'POP'; readonly review: PopReview }
  | { readonly kind: 'REVIEW'; readonly action: ReviewAction }
  | { readonly kind: 'CONNECTION'; readonly review: ConnectionReview }
  | WorkbookChange;

export type ImportChange = { readonly userId: string; readonly at: string } & ImportDecision;
