/*
 * Works in two passes: the first indexes the ids in column A of each sheet by their normalised
 * form, the second rewrites references that match an id only in that form. Rows without a change
 * are passed on as the same objects.
 */
import { columnAt, eachSheet, lettersOf, type SheetRow, type Sheets } from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';
import { toSameId } from './recordKeys.ts';
import { referencedSheet } from './workbook/referencedSheet.ts';

/** Gives references the spelling of the id in its own row: "kvz-1" becomes "KVz-1". */
export function unifyIds(sheets: Sheets): Sheets {
  // The ids are reversed because a Map keeps the last value for a key, so the topmost of several
  // equivalent spellings wins.
  const spellings = eachSheet((sheet) => {
    const ids = sheets[sheet].flatMap(({ cells }) => cells.A?.trim() || []);
    const byId = new Map(ids.reverse().map((id) => [toSameId(id), id]));
    // `known` allows a quick check, since nearly all rows spell the ids correctly.
    return { byId, known: new Set(byId.values()) };
  });
  return eachSheet((sheet) => {
    const references = lettersOf(sheet).flatMap((letter) => {
      const column = columnAt(sheet, letter);
      return column && helpWith(sheet, column).idsOf ? { letter, column } : [];
    });
    // The target sheet is looked up for each row. A reference without a target or a matching id
    // stays as written.
    const rename = (row: SheetRow): SheetRow => {
      const renamed = references.flatMap(({ letter, column }) => {
        const id = row.cells[letter]?.trim();
        const target = id && referencedSheet(sheet, column, row);
        if (!target || spellings[target].known.has(id)) return [];
        const spelling = spellings[target].byId.get(toSameId(id));
        return spelling ? [[letter, spelling]] : [];
      });
      return renamed.length === 0 ? row : { ...row, cells: { ...row.cells, ...Object.fromEntries(renamed) } };
    };
    return references.length === 0 ? sheets[sheet] : sheets[sheet].map(rename);
  });
}
