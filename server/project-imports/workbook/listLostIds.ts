import type { SheetName, Sheets } from '../../records/sheets.ts';
import { listNamedIds } from './listNamedIds.ts';

/** Lists the ids to which other rows refer, but which the sheet lacks. */
export function listLostIds(sheets: Sheets, sheet: SheetName): string[] {
  const known = new Set(sheets[sheet].map(({ cells }) => cells.A?.trim()));
  return [...listNamedIds(sheets)[sheet]].filter((id) => !known.has(id));
}
