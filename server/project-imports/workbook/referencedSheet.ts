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
  const type = cells[String.fromCharCode(65 + columns.indexOf(idsOf.column))]?.trim().toLowerCase() ?? '';
  return endSheets[type];
}

/** By the type of a cable's end. */
const endSheets: Readonly<Record<string, RecordSheet>> = {
  pop: 'PoP',
  mfg: 'PoP',
  muffe: 'Muffe',
  kvz: 'KVz',
};
