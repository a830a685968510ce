import { ROWS_PER_PAGE } from '../wizard/excelRows.ts';
import type { SourceLocation } from './locateIssueSource.ts';
import type { SheetName } from './sheetNames.ts';

/** Which rows of the workbook show, and what is open in them. */
export interface RowView {
  readonly isShown: boolean;
  readonly sheet: SheetName;
  /** The only rows that show; none when it is a page of the sheet. */
  readonly onlyRows: readonly number[];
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

/** What is to be shown of a sheet: rows, the first of them open; without any, what the search finds. */
export interface AskedSource extends Pick<SourceLocation, 'sheet' | 'column'> {
  readonly rows: readonly number[];
  readonly search?: string;
}

/** Rows or a cell that were asked for elsewhere on the page. */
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

/** Other rows of the sheet; the form of a cell goes with its row. */
export function showRows(
  view: RowView,
  { search = view.search, offset = 0 }: { readonly search?: string; readonly offset?: number },
): RowView {
  const nothingOpen = { row: undefined, column: undefined, hasOpener: false };
  return { ...view, ...nothingOpen, onlyRows: [], search, offset };
}

/** The offset of the page that holds the row after so many. */
export function pageAfter(rowCount: number): number {
  return Math.floor(rowCount / ROWS_PER_PAGE) * ROWS_PER_PAGE;
}
