import { type ApiPath, apiPath, withQuery } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { importPath } from './importPath.ts';

export interface RowSearch {
  readonly sheet: string;
  readonly offset: number;
  readonly row?: number | undefined;
  readonly search?: string;
}

export const ROWS_PER_PAGE = 20;

/** Returns the path of a page of uploaded rows with their corrections. It is relative to the import's path. */
export function excelRowsPath({ sheet, offset, row, search = '' }: RowSearch): ApiPath {
  const filters = { sheet, offset, limit: ROWS_PER_PAGE, row, search: search.trim() || undefined };
  return withQuery(apiPath`/excel-rows`, filters);
}

/** Fetches the current rows without the cache, to find out whether a write has been stored. */
export async function fetchExcelRows(sessionId: string, rows: RowSearch): Promise<ExcelRowPage> {
  const path = importPath(sessionId, excelRowsPath(rows));
  return readAnswer(ExcelRowPage, await apiFetch(path, { timeoutMs: LONG_REQUEST_TIMEOUT_MS }));
}
