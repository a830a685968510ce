import { type AnyColumn, type SheetName, type SheetRow, sheetColumns } from '../../records/sheets.ts';
import { helpWith } from '../columnHelp.ts';
import type { RecordSheet } from '../recordKeys.ts';

/** The sheet whose rows a cell names by their ids, if it names any. */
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

/** Where the objects stand that a connection gives this type. */
export function sheetOfEnd(type: string): RecordSheet | undefined {
  return endSheets.get(type.toLowerCase());
}
