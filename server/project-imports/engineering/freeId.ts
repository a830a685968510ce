import { type ColumnOf, sheetColumns } from '../../records/sheets.ts';
import type { Row } from '../Reading.ts';
import type { RecordSheet } from '../recordKeys.ts';
import { sheetOfEnd } from '../workbook/referencedSheet.ts';
import type { Workbench } from '../workbook/Workbench.ts';

const beginnings = { PoP: 'P', Schacht: 'S', KVz: 'KVz', Muffe: 'M', Cables: 'K', EVS: 'E' } as const;

/** Returns an unused id for a new row, in the style of the template. */
export function freeId(bench: Workbench, sheet: RecordSheet): string {
  const taken = new Set(listIds(bench, sheet).map(({ id }) => id));
  let number = taken.size + 1;
  while (taken.has(`${beginnings[sheet]}-${number}`)) number += 1;
  return `${beginnings[sheet]}-${number}`;
}

/** Returns the id of an object. If it has none, or shares that of an earlier row, returns a new one. */
export function ownId(bench: Workbench, { sheet, number }: Row<RecordSheet>): string {
  const rows = listIds(bench, sheet);
  const id = rows.find((row) => row.number === number)?.id;
  const isOwn = id && rows.find((row) => row.id === id)?.number === number;
  return isOwn ? id : lackingId(bench, sheet);
}

/**
 * Returns an id for an object that has none. If connections refer to exactly one id without a record, that id is
 * used, otherwise a new one.
 */
export function lackingId(bench: Workbench, sheet: RecordSheet): string {
  const taken = new Set(listIds(bench, sheet).map(({ id }) => id));
  const named = bench.rows('Connections').flatMap(({ text }) => {
    const ends = [
      { type: text('FromType'), id: text('FromId') },
      { type: text('ToType'), id: text('ToId') },
    ];
    return ends.filter(({ type, id }) => sheetOfEnd(type) === sheet && id !== '' && !taken.has(id));
  });
  const [lacking, ...others] = new Set(named.map(({ id }) => id));
  return lacking && others.length === 0 ? lacking : freeId(bench, sheet);
}

function listIds<Sheet extends RecordSheet>(bench: Workbench, sheet: Sheet) {
  const [column]: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
  return bench.rows(sheet).map((row) => ({ number: row.number, id: column ? row.text(column) : '' }));
}
