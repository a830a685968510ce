import { type ColumnOf, sheetColumns } from '../../records/sheets.ts';
import type { Row } from '../Reading.ts';
import type { RecordSheet } from '../recordKeys.ts';
import { sheetOfEnd } from '../workbook/referencedSheet.ts';
import type { Workbench } from '../workbook/Workbench.ts';

const beginnings = { PoP: 'P', Schacht: 'S', KVz: 'KVz', Muffe: 'M', Cables: 'K', EVS: 'E' } as const;

/** An id for a new row that no other has, in the style of the template. */
export function freeId(bench: Workbench, sheet: RecordSheet): string {
  const taken = new Set(listIds(bench, sheet).map(({ id }) => id));
  let number = taken.size + 1;
  while (taken.has(`${beginnings[sheet]}-${number}`)) number += 1;
  return `${beginnings[sheet]}-${number}`;
}

/** The id of an object, or one for it where it has none or only that of another. */
export function ownId(bench: Workbench, { sheet, number }: Row<RecordSheet>): string {
  const rows = listIds(bench, sheet);
  const id = rows.find((row) => row.number === number)?.id;
  const isOwn = id && rows.find((row) => row.id === id)?.number === number;
  return isOwn ? id : lackingId(bench, sheet);
}

/** An id for an object that lacks its own: the one that connections name in vain, if there is but one. */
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
