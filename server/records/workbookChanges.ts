import type { CellEdit } from '../../src/core/contracts/importWorkbook.ts';
import type { SheetName, SheetRow } from './sheets.ts';
import type { Sentence } from './writeSentence.ts';

/** How a change edits the cells of a workbook. The uploaded rows themselves stay unchanged. */
export interface WorkbookEdits {
  readonly cells: readonly (CellEdit & { readonly sheet: SheetName })[];
  readonly addedRows: readonly (SheetRow & { readonly sheet: SheetName })[];
  /** Only rows that were added to the import, never uploaded ones. */
  readonly removedRows: readonly RowPlace[];
}

export interface RowPlace {
  readonly sheet: SheetName;
  readonly row: number;
}

/** One correction of an uploaded workbook: a single cell, or a decision that changes many. */
export interface WorkbookChange {
  readonly kind: 'WORKBOOK';
  /** The panel in which the correction was made. */
  readonly panel: 'ROWS' | 'CONFLICTS' | 'ENGINEERING';
  /** A kind of decision, an action of the engineering review, or what was done to rows, depending on `panel`. */
  readonly action: string;
  readonly objectLabel: string | null;
  readonly summary: Sentence;
  readonly reason: string | null;
  readonly edits: WorkbookEdits;
  /** Ids of findings that the user left for later. They still block the import. */
  readonly deferred: readonly string[];
  /** Number of errors before and after the correction. */
  readonly errorCounts: { readonly before: number; readonly after: number };
  /** The import's version after the correction. */
  readonly version: number;
}
