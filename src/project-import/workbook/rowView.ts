import { ROWS_PER_PAGE } from '../wizard/excelRows.ts';
import type { SourceLocation } from './locateIssueSource.ts';
import type { SheetName } from './sheetNames.ts';

/** Which rows of the workbook are shown, and what is open in them. */
export interface RowView {
  readonly isShown: boolean;
  readonly sheet: SheetName;
  /** The only rows that are shown. If empty, a page of the sheet is shown. */
  readonly onlyRows: readonly number[];
  readonly search: string;
  readonly offset: number;
  /** The open row. If `column` is set as well, that cell is being corrected. */
  readonly row: number | undefined;
  readonly column: string | undefined;
  readonly isAdding: boolean;
  /** Incremented whenever rows are opened from elsewhere on the page. */
  readonly opening: number;
  /** Whether closing the rows leads back to where they were opened from. */
  readonly hasOpener: boolean;
}

/** Returns the view of a sheet from its first row, with nothing open. */
export function startView(sheet: SheetName): RowView {
  return {
    isShown: false,
    sheet,
    onlyRows: [],
    search: '',
    offset: 0,
    row: undefined,
    column: undefined,
    isAdding: false,
    opening: 0,
    hasOpener: false,
  };
}

/** Rows to show, with the first one open. If there are none, the results of the search are shown. */
export interface AskedSource extends Pick<SourceLocation, 'sheet' | 'column'> {
  readonly rows: readonly number[];
  readonly search?: string;
}

/** Returns the view of rows or a cell that the user has opened from elsewhere on the page. */
export function openSource({ opening }: RowView, { sheet, rows, column, search = '' }: AskedSource): RowView {
  const [row] = rows;
  return {
    ...startView(sheet),
    isShown: true,
    onlyRows: rows.slice(0, ROWS_PER_PAGE),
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

/** Returns the view of other rows in the sheet. An open row is closed, with the form in it. */
export function showRows(
  view: RowView,
  { search = view.search, offset = 0 }: { readonly search?: string; readonly offset?: number },
): RowView {
  const nothingOpen = { row: undefined, column: undefined, hasOpener: false };
  return { ...view, ...nothingOpen, onlyRows: [], search, offset };
}

/** Returns the offset of the page that contains the row after the first `rowCount` rows. */
export function pageAfter(rowCount: number): number {
  return Math.floor(rowCount / ROWS_PER_PAGE) * ROWS_PER_PAGE;
}
