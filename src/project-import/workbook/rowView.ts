import { ROWS_PER_PAGE } from '../wizard/excelRows.ts';
import type { SourceLocation } from './locateIssueSource.ts';
import type { SheetName } from './sheetNames.ts';

/** Which rows of the workbook show, and what is open in them. */
export interface RowView {
  readonly isShown: boolean;
  readonly sheet: SheetName;
  /** The only row that shows. */
  readonly onlyRow: number | undefined;
  readonly search: string;
  readonly offset: number;
  /** The cell that is being corrected, or merely its row. */
  readonly row: number | undefined;
  readonly column: string | undefined;
  readonly isAdding: boolean;
  /** Counts what was asked for elsewhere on the page. */
  readonly opening: number;
  /** Closing leads back there. */
  readonly hasOpener: boolean;
}

/** A sheet from its top, with nothing open. */
export function startView(sheet: SheetName): RowView {
  return {
    isShown: false,
    sheet,
    onlyRow: undefined,
    search: '',
    offset: 0,
    row: undefined,
    column: undefined,
    isAdding: false,
    opening: 0,
    hasOpener: false,
  };
}

/** A row or cell that was asked for elsewhere on the page; without a row, what the search finds. */
export function openSource(
  { opening }: RowView,
  { sheet, row, column }: SourceLocation,
  search = '',
): RowView {
  return {
    ...startView(sheet),
    isShown: true,
    onlyRow: row,
    search,
    row,
    column,
    opening: opening + 1,
    hasOpener: true,
  };
}

export function chooseSheet({ opening }: RowView, sheet: SheetName): RowView {
  return { ...startView(sheet), isShown: true, opening };
}

/** Other rows of the sheet; the form of a cell goes with its row. */
export function showRows(
  view: RowView,
  { search = view.search, offset = 0 }: { readonly search?: string; readonly offset?: number },
): RowView {
  const nothingOpen = { row: undefined, column: undefined, hasOpener: false };
  return { ...view, ...nothingOpen, onlyRow: undefined, search, offset };
}

/** The offset of the page that holds the row after so many. */
export function pageAfter(rowCount: number): number {
  return Math.floor(rowCount / ROWS_PER_PAGE) * ROWS_PER_PAGE;
}
