import type { Row } from '../Reading.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';

/** The row of a tube that a closure keeps in reserve. It may have been spliced since a panel showed it. */
export function findMuffeReserve(bench: Workbench, number: number): Row<'SpliceMap'> {
  const row = bench.row('SpliceMap', number);
  if (row.text('SpliceType').toUpperCase() === 'RESERVE') return row;
  throw new Impossible({ code: 'RESERVE_GONE' });
}

/** The same at the POP, where some are still undecided. */
export function findPopReserve(bench: Workbench, number: number): Row<'EVSSpliceMap'> {
  const row = bench.row('EVSSpliceMap', number);
  if (['RESERVE', 'UNASSIGNED'].includes(row.text('ReserveStatus').toUpperCase())) return row;
  throw new Impossible({ code: 'RESERVE_GONE' });
}
