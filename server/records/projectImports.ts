import type { TargetPlanStatus } from '../../src/core/contracts/importModel.ts';
import type {
  AppliedCounts,
  ConnectionReview,
  PopReview,
  ReviewAction,
} from '../../src/core/contracts/projectImports.ts';
import type { ColumnPlace, SheetName, Sheets } from './sheets.ts';
import type { WorkbookChange } from './workbookChanges.ts';

/** An import of a project. Its model, issues and preview aren't stored, but derived from `source` and `changes`. */
export interface ImportRecord {
  readonly id: string;
  readonly companyId: string;
  readonly createdAt: string;
  readonly createdById: string;
  updatedAt: string;
  /** Incremented by every change to the import. */
  version: number;
  readonly source: ImportSource;
  /** In the order in which they were made. */
  readonly changes: ImportChange[];
  status: 'REVIEW' | 'APPROVED' | 'APPLIED' | 'FAILED' | 'CANCELLED';
  /** What the user chose when approving the import. */
  approval: ImportApproval | null;
  /** The project that was created from the import. */
  applied: { readonly projectId: string; readonly counts: AppliedCounts } | null;
  failureReason: string | null;
}

export interface ImportApproval {
  readonly warningsAcknowledged: boolean;
  readonly targetPlanStatus: TargetPlanStatus;
  /** Name for a separate project, if an existing project matches the import. */
  readonly projectName: string | null;
  /** Hash of the approved model. If the model changes, the import must be approved again. */
  readonly modelHash: string;
}

interface SourceFile {
  readonly fileName: string;
  /** In upper-case hexadecimal. */
  readonly sha256: string;
  readonly byteCount: number;
}

/** Contents of an uploaded workbook, in the sheets and columns of the template. Rows keep their numbers. */
export interface WorkbookContents {
  readonly sheets: Sheets;
  /** In the workbook's order. Recognised sheets have the template's spelling of their names. */
  readonly sheetNames: readonly string[];
  /** Sheets with content that aren't read, each with the sheet of the template that it resembles, if any. */
  readonly unreadSheets: readonly UnreadSheet[];
  readonly formulaCells: number;
  /** Sheets and columns of the template that the workbook doesn't have. */
  readonly missingSheets: readonly SheetName[];
  readonly missingColumns: readonly ColumnPlace[];
  /** Columns with content that the template doesn't have. They aren't read. */
  readonly unknownColumns: readonly { readonly sheet: SheetName; readonly header: string }[];
  /** Names that several columns share, with the rows where these differ. Only the first column is read. */
  readonly repeatedColumns: readonly (ColumnPlace & { readonly rows: readonly number[] })[];
  /** Rows whose text is struck through. Absent for earlier uploads, as are `comments`. */
  readonly struckRows?: readonly { readonly sheet: SheetName; readonly rows: readonly number[] }[];
  readonly comments?: readonly { readonly sheet: SheetName; readonly count: number }[];
}

export interface UnreadSheet {
  readonly name: string;
  readonly isHidden: boolean;
  readonly model: SheetName | null;
}

/** A PDF is in the stored files, in the folder "imports" under the import's id. */
export type ImportSource =
  | (SourceFile & WorkbookContents & { readonly kind: 'EXCEL' })
  /** A plan that was read completely. `sample` says which known plan it is. */
  | (SourceFile & { readonly kind: 'PDF'; readonly sample: 'concept'; readonly sheets: Sheets })
  | (SourceFile & { readonly kind: 'PARTIAL_PDF'; readonly sample: 'draft' });

/** A decision or correction by the user. */
export type ImportDecision =
  | { readonly kind: 'POP'; readonly review: PopReview }
  | { readonly kind: 'REVIEW'; readonly action: ReviewAction }
  | { readonly kind: 'CONNECTION'; readonly review: ConnectionReview }
  | WorkbookChange;

export type ImportChange = { readonly userId: string; readonly at: string } & ImportDecision;
