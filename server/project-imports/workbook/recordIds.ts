import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import { type SheetName, sheetNames } from '../../records/sheets.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';

/** Id of the POP that is created automatically if the source contains none. */
export const MADE_POP_ID = 'pop-auto';

/**
 * Returns the id by which panels identify a record. It is made of the row, whose number never changes: the ids in
 * the workbook can be corrected, and can contain anything.
 */
export function idOfRow({ sheet, row }: RowPlace): string {
  return `${sheet}-${row}`;
}

export function placeOfId(id: string): RowPlace | undefined {
  const [, name, row] = /^(\w+)-(\d+)$/.exec(id) ?? [];
  const sheet = sheetNames.find((known) => known === name);
  return sheet && { sheet, row: Number(row) };
}

/** Returns a function that finds the id of a record by its key in the model, or an empty string. */
export function findIds(model: ImportModel): (key: string) => string {
  const { pops, schachts, muffes, kvzs, cables, evsUnits } = model;
  const ids = new Map(
    [...pops, ...schachts, ...muffes, ...kvzs, ...cables, ...evsUnits].map(({ key, lineage }) => {
      const sheet: SheetName | undefined = sheetNames.find((name) => name === lineage.sheet);
      return [key, sheet && lineage.rowNumber ? idOfRow({ sheet, row: lineage.rowNumber }) : MADE_POP_ID];
    }),
  );
  return (key) => ids.get(key) ?? '';
}
