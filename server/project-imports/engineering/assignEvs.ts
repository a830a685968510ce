import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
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
  for (const { hkBd, ...position } of assignments) {
    const row = own.find((candidate) => Number(candidate.text('HkBd')) === hkBd);
    const cells = placeOnEvs(bench, position);
    if (row) bench.set(row, leaveOut(row, cells));
    else bench.add('EVSSpliceMap', { CableId: id, HkBd: hkBd, ...cells });
  }
  const tubes = listNumbers(assignments.map(({ hkBd }) => hkBd).sort((a, b) => a - b));
  return { code: 'EVS_ASSIGNED', values: { cable: cable.text('Designation'), tubes } };
}

/** A row that has the position already isn't told what it rightly left out. */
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
