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

/**
 * Returns whether the id in a cell matches between its own row and the rows that refer to it, even if it looks like
 * a date.
 */
export function findKnownIds(sheets: Sheets): IsKnownId {
  const named = listNamedIds(sheets);
  const own = eachSheet((sheet) => new Set(sheets[sheet].flatMap(({ cells }) => cells.A?.trim() || [])));
  // An id without references is only trusted if all references exist: otherwise one of them may mean this row.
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
