import type { ExcelRow, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import { fetchExcelRows, ROWS_PER_PAGE } from '../wizard/excelRows.ts';
import { cellsOf, idColumns, namesRecord } from './idColumns.ts';
import type { SheetName } from './sheetNames.ts';

/** Rows of one sheet that name others by their ids. */
export interface References {
  readonly sheet: SheetName;
  readonly rows: readonly number[];
}

/** The rows that would name nothing any more if these went: the first that are found in each sheet. */
export async function findReferences(
  sessionId: string,
  sheet: SheetName,
  rows: readonly ExcelRow[],
): Promise<readonly References[]> {
  const sheets = idColumns[sheet];
  if (sheets === undefined) return [];
  const numbers = new Set(rows.map(({ row }) => row));
  const found = new Map<SheetName, Set<number>>();
  for (const id of new Set(rows.flatMap((row) => idIn(row) || []))) {
    const twins = await findRows(sessionId, sheet, id, (row) => idIn(row) === id && !numbers.has(row.row));
    // The other row of that name stays.
    if (twins.length > 0) continue;
    const named = await Promise.all(
      sheets.map(async ([name, columns]) => {
        const own = await findRows(sessionId, name, id, (row, headers) =>
          columns.some((column) => namesRecord(sheet, column, cellsOf(row, headers), id)),
        );
        return [name, own] as const;
      }),
    );
    for (const [name, own] of named) found.set(name, new Set([...(found.get(name) ?? []), ...own]));
  }
  return [...found].flatMap(([name, own]) =>
    own.size === 0 ? [] : { sheet: name, rows: [...own].sort((a, b) => a - b) },
  );
}

function idIn({ cells }: ExcelRow): string | undefined {
  return cells.A?.trim();
}

/** Goes through what a search brings, up to the first page that has such rows. */
async function findRows(
  sessionId: string,
  sheet: SheetName,
  search: string,
  isWanted: (row: ExcelRow, headers: ExcelRowPage['headers']) => boolean,
): Promise<readonly number[]> {
  for (let offset = 0; ; offset += ROWS_PER_PAGE) {
    const page = await fetchExcelRows(sessionId, { sheet, offset, search });
    const wanted = page.rows.filter((row) => isWanted(row, page.headers));
    if (wanted.length > 0 || offset + page.rows.length >= page.totalRows || page.rows.length === 0) {
      return wanted.map(({ row }) => row);
    }
  }
}
