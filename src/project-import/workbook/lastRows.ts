import type { CellEdit, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import { toPlainText } from '../../core/contracts/toPlainText.ts';
import { fetchExcelRows } from '../wizard/excelRows.ts';
import { pageAfter } from './rowView.ts';

/** Fetches the last page of a sheet, which contains its newest row. */
export async function fetchLastRows(sessionId: string, sheet: string) {
  const first = await fetchExcelRows(sessionId, { sheet, offset: 0 });
  const offset = pageAfter(Math.max(0, first.totalRows - 1));
  return { offset, page: offset === 0 ? first : await fetchExcelRows(sessionId, { sheet, offset }) };
}

/** Whether cells that were changed together have been saved. Only the first and the last one are checked. */
export async function areWritten(sessionId: string, edits: readonly CellEdit[]): Promise<boolean> {
  const ends = [edits[0], edits.at(-1)].filter((edit) => edit !== undefined);
  const written = await Promise.all(
    ends.map(async ({ sheet, row, column, value }) => {
      const { rows } = await fetchExcelRows(sessionId, { sheet, row, offset: 0 });
      return rows.some(({ cells }) => (cells[column] ?? '') === clean(value));
    }),
  );
  return written.every((isWritten) => isWritten);
}

/** Whether one of the added rows contains exactly these values. */
export function holdsAddedRow(
  { rows, addedRows }: Pick<ExcelRowPage, 'rows' | 'addedRows'>,
  cells: Readonly<Record<string, string>>,
): boolean {
  const added = new Set(addedRows.map(({ row }) => row));
  return rows.some(
    (row) =>
      added.has(row.row) &&
      Object.keys({ ...row.cells, ...cells }).every(
        (letter) => clean(row.cells[letter]) === clean(cells[letter]),
      ),
  );
}

/** Returns a value as the server stores it. */
function clean(typed = ''): string {
  return toPlainText(typed).trim();
}
