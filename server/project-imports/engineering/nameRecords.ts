/*
 * Collects the names of all records once and returns a function that looks them up by sheet and
 * id.
 */
import { labelMuffe } from '../labelPlaces.ts';
import { type Row, readRows } from '../Reading.ts';
import type { RecordSheet } from '../recordKeys.ts';
import { type ColumnOf, type Sheets, sheetColumns } from '../sheets.ts';

export type NameOf = (sheet: RecordSheet, id: string) => string;

/** What people call the records of a workbook, by the ids that its sheets give them. */
export function nameRecords(sheets: Sheets): NameOf {
  const names = new Map<string, string>();
  const learn = <Sheet extends RecordSheet>(sheet: Sheet, nameOf: (row: Row<Sheet>) => string) => {
    const [idColumn]: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
    for (const row of readRows(sheets, sheet)) {
      // The sheet is part of the key, since two sheets may use the same id. If an id occurs twice
      // in a sheet, the later row wins.
      names.set(`${sheet} ${idColumn && row.text(idColumn)}`, nameOf(row));
    }
  };
  const nameOf: NameOf = (sheet, id) => names.get(`${sheet} ${id}`) || id || '—';
  learn('PoP', (row) => row.text('PopNumber'));
  learn('Schacht', (row) => row.text('Number'));
  learn('KVz', (row) => row.text('Number'));
  learn('Cables', (row) => row.text('Designation'));
  learn('EVS', (row) => `EVS ${row.text('EvsNumber')}`);
  // Must come after `Schacht`, because the label of a closure contains the name of its shaft.
  learn('Muffe', (row) => labelMuffe(nameOf('Schacht', row.text('SchachtId')), row.text('Designation')));
  return nameOf;
}
