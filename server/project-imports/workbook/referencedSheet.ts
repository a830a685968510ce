import { type AnyColumn, type SheetName, type SheetRow, sheetColumns } from '../../records/sheets.ts';
import { helpWith } from '../columnHelp.ts';
import type { RecordSheet } from '../recordKeys.ts';

/** Returns the sheet to whose rows a cell refers by id, if any. */
export function referencedSheet(
  sheet: SheetName,
  column: AnyColumn,
  { cells }: SheetRow,
): RecordSheet | undefined {
  const { idsOf } = helpWith(sheet, column);
  if (typeof idsOf !== 'object') return idsOf;
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  return sheetOfEnd(cells[String.fromCharCode(65 + columns.indexOf(idsOf.column))]?.trim() ?? '');
}

const endSheets: ReadonlyMap<string, RecordSheet> = new Map([
  ['pop', 'PoP'],
  ['mfg', 'PoP'],
  ['muffe', 'Muffe'],
  ['kvz', 'KVz'],
]);

/** Returns the sheet for a type of cable end as connections name it: "PoP" for "MFG". */
export function sheetOfEnd(type: string): RecordSheet | undefined {
  return endSheets.get(type.toLowerCase());
}
