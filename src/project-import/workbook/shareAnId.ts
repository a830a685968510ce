import type { ExcelRow } from '../../core/contracts/importWorkbook.ts';
import { idColumns } from './idColumns.ts';
import type { SheetName } from './sheetNames.ts';

/** Whether some of these rows go by the same id: what is right for one of them is wrong for the other. */
export function shareAnId(sheet: SheetName, rows: readonly ExcelRow[]): boolean {
  const ids = rows.flatMap(({ cells }) => cells.A?.trim() || []);
  return idColumns[sheet] !== undefined && new Set(ids).size < ids.length;
}
