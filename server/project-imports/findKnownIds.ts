import {
  columnAt,
  eachSheet,
  type SheetName,
  type SheetRow,
  type Sheets,
  sheetNames,
} from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';
import { listNamedIds } from './workbook/listNamedIds.ts';
import { referencedSheet } from './workbook/referencedSheet.ts';

type IsKnownId = (sheet: SheetName, letter: string, row: SheetRow) => boolean;

/** Tells whether a cell holds an id that is the same in its own row and wherever others name it, whatever it looks like. */
export function findKnownIds(sheets: Sheets): IsKnownId {
  const named = listNamedIds(sheets);
  const own = eachSheet((sheet) => new Set(sheets[sheet].flatMap(({ cells }) => cells.A?.trim() || [])));
  // A row that nobody names may be the one that they mean.
  const areFound = eachSheet(
    (sheet) => named[sheet].size > 0 && [...named[sheet]].every((id) => own[sheet].has(id)),
  );
  return (sheet, letter, row) => {
    const id = row.cells[letter]?.trim() ?? '';
    const column = columnAt(sheet, letter);
    if (column === undefined || helpWith(sheet, column).idsOf === undefined) {
      return letter === 'A' && (named[sheet].has(id) || areFound[sheet]);
    }
    const target = referencedSheet(sheet, column, row);
    return (target ? [target] : sheetNames).some((name) => own[name].has(id));
  };
}
