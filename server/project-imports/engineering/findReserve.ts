import type { Row } from '../Reading.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';

/** Returns the row of a tube in reserve at a closure. The tube may have been spliced since the panel was loaded. */
export function findMuffeReserve(bench: Workbench, number: number): Row<'SpliceMap'> {
  const row = bench.row('SpliceMap', number);
  if (row.text('SpliceType').toUpperCase() === 'RESERVE') return row;
  throw new Impossible({ code: 'RESERVE_GONE' });
}

/** Returns the row of a tube in reserve at the POP. Includes tubes that are still undecided. */
export function findPopReserve(bench: Workbench, number: number): Row<'EVSSpliceMap'> {
  const row = bench.row('EVSSpliceMap', number);
  if (['RESERVE', 'UNASSIGNED'].includes(row.text('ReserveStatus').toUpperCase())) return row;
  throw new Impossible({ code: 'RESERVE_GONE' });
}
