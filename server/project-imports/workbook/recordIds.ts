import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import { type SheetName, sheetNames } from '../../records/sheets.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';

/** Of the POP that the service makes when the source names none. */
export const MADE_POP_ID = 'pop-auto';

/**
 * How panels name the records of an import: by their rows, whose numbers never change. The ids that the author of a
 * workbook has chosen can hold anything and can be corrected.
 */
export function idOfRow({ sheet, row }: RowPlace): string {
  return `${sheet}-${row}`;
}

export function placeOfId(id: string): RowPlace | undefined {
  const [, name, row] = /^(\w+)-(\d+)$/.exec(id) ?? [];
  const sheet = sheetNames.find((known) => known === name);
  return sheet && { sheet, row: Number(row) };
}

/** Gives the id of a record by its key in the model; empty when there is none. */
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
