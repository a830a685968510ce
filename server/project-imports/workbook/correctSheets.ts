import type { ImportChange } from '../../records/projectImports.ts';
import { columnAt, eachSheet, type SheetName, type SheetRow, type Sheets } from '../../records/sheets.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import { saysNothing } from '../saysNothing.ts';
import { unifyIds } from '../unifyIds.ts';

/** Rows of a workbook by their numbers, to which corrections are applied. */
export type OpenSheets = Readonly<Record<SheetName, Map<number, SheetRow>>>;

/** Returns the rows of a workbook with all corrections since its upload. A row never changes its number. */
export function correctSheets(sheets: Sheets, changes: readonly ImportChange[]): Sheets {
  const edits = changes.flatMap((change) => (change.kind === 'WORKBOOK' ? [change.edits] : []));
  if (edits.length === 0) return sheets;
  const rows = openSheets(sheets);
  for (const edit of edits) applyEdits(rows, edit);
  return unifyIds(eachSheet((sheet) => [...rows[sheet].values()].sort((a, b) => a.row - b.row)));
}

export function openSheets(sheets: Sheets): OpenSheets {
  return eachSheet((sheet) => new Map(sheets[sheet].map((row) => [row.row, row])));
}

export function applyEdits(rows: OpenSheets, { cells, addedRows, removedRows }: WorkbookEdits): void {
  const isEmpty = (sheet: SheetName, letter: string, text: string) => {
    const column = columnAt(sheet, letter);
    return text.trim() === '' || (column !== undefined && saysNothing(sheet, column, text.trim()));
  };
  for (const { sheet, row, cells: added } of addedRows) {
    const filled = Object.entries(added).filter(([letter, text]) => !isEmpty(sheet, letter, text));
    rows[sheet].set(row, { row, cells: Object.fromEntries(filled) });
  }
  for (const { sheet, row, column, value } of cells) {
    const known = rows[sheet].get(row);
    if (known === undefined) continue;
    const { [column]: _, ...others } = known.cells;
    rows[sheet].set(row, {
      row,
      cells: isEmpty(sheet, column, value) ? others : { ...others, [column]: value },
    });
  }
  for (const { sheet, row } of removedRows) rows[sheet].delete(row);
}

/** Removes rows that were cleared by hand, so that they count as never filled. */
export function withoutEmptyRows(sheets: Sheets): Sheets {
  return eachSheet((sheet) => sheets[sheet].filter(({ cells }) => Object.keys(cells).length > 0));
}

/** Returns the number for the next row added to a sheet. Numbers of removed rows aren't reused. */
export function nextRowNumber(sheets: Sheets, changes: readonly ImportChange[], sheet: SheetName): number {
  const added = changes.flatMap((change) => (change.kind === 'WORKBOOK' ? change.edits.addedRows : []));
  const numbers = [...sheets[sheet], ...added.filter((row) => row.sheet === sheet)].map(({ row }) => row);
  return numbers.reduce((highest, row) => Math.max(highest, row), 1) + 1;
}
