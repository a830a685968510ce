/*
 * Rewrites the fibre ranges of one cable's positions and returns the sentence that reports it.
 */
import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import { PositionCode } from '../../../src/core/contracts/enumerations.ts';
import { CassetteNumber } from '../../../src/core/contracts/importModel.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { writeFibersAt } from '../fibersAt.ts';
import { keyOf } from '../recordKeys.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { findRows } from './findRows.ts';

/**
 * Numbers the fibres of a cable's positions through the whole EVS if they were counted separately for each
 * cassette.
 */
export function normalizeFibers(
  bench: Workbench,
  { cableId }: ActionOf<'NORMALIZE_EVS_LOCAL_FIBERS'>,
): Sentence {
  const cable = bench.record('Cables', cableId);
  const key = keyOf('Cables', cable.text('CableId'));
  // Only rows with this finding are changed, so ranges that are already counted through the EVS
  // stay as they are.
  for (const row of findRows(bench, 'EVSSpliceMap', 'EVS_LOCAL_CASSETTE_FIBERS', key)) {
    // Parsing comes before the write, so an invalid cassette or position throws instead of
    // producing a range.
    const cassette = CassetteNumber.parse(Number(row.text('CassetteNumber')));
    const position = PositionCode.parse(row.text('PositionCode').toUpperCase());
    // The new range follows from cassette and position alone; the old one isn't read.
    bench.set(row, { FiberRange: writeFibersAt(cassette, position) });
  }
  return { code: 'FIBERS_NORMALIZED', values: { cable: cable.text('Designation') } };
}
