/*
 * Collects the ids that cells use to refer to records, grouped by the sheet that should contain
 * each record, whether or not it does.
 */
import {
  columnAt,
  eachSheet,
  lettersOf,
  type SheetName,
  type Sheets,
  sheetNames,
} from '../../records/sheets.ts';
import { helpWith } from '../columnHelp.ts';
import { referencedSheet } from './referencedSheet.ts';

/** The ids to which other rows refer, by the sheet of their records. */
export type NamedIds = Readonly<Record<SheetName, ReadonlySet<string>>>;

export function listNamedIds(sheets: Sheets): NamedIds {
  const named = eachSheet(() => new Set<string>());
  for (const sheet of sheetNames) {
    for (const letter of lettersOf(sheet)) {
      const column = columnAt(sheet, letter);
      if (column === undefined || helpWith(sheet, column).idsOf === undefined) continue;
      for (const row of sheets[sheet]) {
        const id = row.cells[letter]?.trim();
        // The target is looked up for each row, as another cell can decide it: an end of type
        // "MFG" makes the id one of "PoP". Blank cells name nothing.
        const target = id && referencedSheet(sheet, column, row);
        if (target) named[target].add(id);
      }
    }
  }
  return named;
}
