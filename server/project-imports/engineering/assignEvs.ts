import type { ActionOf, EvsAssignment } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { listNumbers } from '../listNumbers.ts';
import type { Row } from '../Reading.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { placeOnEvs } from './placeOnEvs.ts';

/** Splices tubes of a cable onto positions at the POP. */
export function assignEvs(bench: Workbench, { cableId, assignments }: ActionOf<'ASSIGN_EVS_BULK'>): Sentence {
  const cable = bench.record('Cables', cableId);
  const id = cable.text('CableId');
  const own = bench.rows('EVSSpliceMap').filter((row) => row.text('CableId') === id);
  const rowOf = (hkBd: number) => own.find((row) => Number(row.text('HkBd')) === hkBd);
  for (const assignment of assignments) placeTube(bench, rowOf(assignment.hkBd), id, assignment);
  // Tubes whose rows didn't change already had their positions.
  const changed = new Set(bench.edits.cells.map(({ row }) => row));
  const isPlaced = (row: Row<'EVSSpliceMap'> | undefined) => !row || changed.has(row.number);
  const placed = assignments.flatMap(({ hkBd }) => (isPlaced(rowOf(hkBd)) ? hkBd : []));
  const tubes = listNumbers(placed);
  return { code: 'EVS_ASSIGNED', values: { cable: cable.text('Designation'), tubes } };
}

/** Splices one tube onto a position, in the row that names the tube or in a new one. */
export function placeTube(
  bench: Workbench,
  row: Row<'EVSSpliceMap'> | undefined,
  CableId: string,
  { hkBd: HkBd, ...position }: EvsAssignment,
): void {
  const cells = placeOnEvs(bench, position);
  if (row) bench.set(row, { CableId, HkBd, ...leaveOut(row, cells) });
  else bench.add('EVSSpliceMap', { CableId, HkBd, ...cells });
}

/** If the row already has the position, its redundant cells stay empty: EVS id or number, and fibre range. */
function leaveOut(row: Row<'EVSSpliceMap'>, cells: ReturnType<typeof placeOnEvs>) {
  const isSame = (column: keyof typeof cells) => row.text(column).toUpperCase() === String(cells[column]);
  const isThere =
    isSame('CassetteNumber') && isSame('PositionCode') && (isSame('EvsId') || isSame('EvsNumber'));
  if (!isThere) return cells;
  const { EvsId, EvsNumber, FiberRange, ...others } = cells;
  return {
    ...others,
    ...(row.text('EvsId') !== '' && { EvsId }),
    ...(row.text('EvsNumber') !== '' && { EvsNumber }),
    ...(row.text('FiberRange') !== '' && { FiberRange }),
  };
}
