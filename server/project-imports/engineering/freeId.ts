import { type ColumnOf, sheetColumns } from '../../records/sheets.ts';
import type { RecordSheet } from '../recordKeys.ts';
import type { Workbench } from '../workbook/Workbench.ts';

const beginnings = { PoP: 'P', Schacht: 'S', KVz: 'KVz', Muffe: 'M', Cables: 'K', EVS: 'E' } as const;

/** An id for a new row that no other has, in the style of the template. */
export function freeId<Sheet extends RecordSheet>(bench: Workbench, sheet: Sheet): string {
  const [column]: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
  const taken = new Set(bench.rows(sheet).map((row) => column && row.text(column)));
  let number = taken.size + 1;
  while (taken.has(`${beginnings[sheet]}-${number}`)) number += 1;
  return `${beginnings[sheet]}-${number}`;
}
