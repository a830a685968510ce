import type { CellEdit } from '../../src/core/contracts/importWorkbook.ts';
import type { SheetName, SheetRow } from './sheets.ts';
import type { Sentence } from './writeSentence.ts';

/** What a change does to the cells of a workbook. The uploaded rows themselves stay as they are. */
export interface WorkbookEdits {
  readonly cells: readonly (CellEdit & { readonly sheet: SheetName })[];
  readonly addedRows: readonly (SheetRow & { readonly sheet: SheetName })[];
  /** Only rows that were added before. */
  readonly removedRows: readonly RowPlace[];
}

export interface RowPlace {
  readonly sheet: SheetName;
  readonly row: number;
}

/** One correction of an uploaded workbook, be it a single cell or a decision that means many. */
export interface WorkbookChange {
  readonly kind: 'WORKBOOK';
  /** Where it was made. */
  readonly panel: 'ROWS' | 'CONFLICTS' | 'ENGINEERING';
  /** What was decided there: a kind of decision, an action of the engineering review, or what was done to rows. */
  readonly action: string;
  readonly objectLabel: string | null;
  readonly summary: Sentence;
  readonly reason: string | null;
  readonly edits: WorkbookEdits;
  /** Findings that are left for later. They go on blocking. */
  readonly deferred: readonly string[];
  /** As things stood then. */
  readonly errorCounts: { readonly before: number; readonly after: number };
  /** The import's version that it made. */
  readonly version: number;
}
