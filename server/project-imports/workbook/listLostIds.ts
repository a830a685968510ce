import type { SheetName, Sheets } from '../../records/sheets.ts';
import { listNamedIds } from './listNamedIds.ts';

/** The ids by which other rows name records that a sheet lacks. */
export function listLostIds(sheets: Sheets, sheet: SheetName): string[] {
  const known = new Set(sheets[sheet].map(({ cells }) => cells.A?.trim()));
  return [...listNamedIds(sheets)[sheet]].filter((id) => !known.has(id));
}
