/*
 * Applies one of two remedies to the cable's row on the bench and returns the sentence that
 * reports it. Renumbering keeps the fibre count and fits the tubes to it; otherwise the count
 * itself is raised.
 */
import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { FIBERS_PER_TUBE } from '../readCables.ts';
import { toCount } from '../Survey.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { renumberTubes } from './renumberTubes.ts';

/**
 * Corrects a cable that has fewer tubes than its splices name, by raising its fibre count or renumbering the tubes.
 */
export function fixCapacity(bench: Workbench, action: ActionOf<'FIX_CABLE_CAPACITY_OR_RENUMBER'>): Sentence {
  const row = bench.record('Cables', action.cableId);
  const cable = row.text('Designation');
  // A count that can't be read is treated as 0.
  const count = toCount(row.text('RezizCount')) ?? 0;
  if (action.mode === 'RENUMBER_TUBES') {
    // Rounded down, so a partly filled tube doesn't count.
    renumberTubes(bench, row, Math.floor(count / FIBERS_PER_TUBE));
    return { code: 'TUBES_RENUMBERED', values: { cable } };
  }
  const fibers = action.newRezizCount;
  // The new count must be higher and fill whole tubes; otherwise the row stays unchanged.
  if (fibers <= count || fibers % FIBERS_PER_TUBE !== 0) {
    throw new Impossible({ code: 'CABLE_NOT_ENLARGED', values: { cable, count } });
  }
  bench.set(row, { RezizCount: fibers });
  return { code: 'CABLE_ENLARGED', values: { cable, fibers } };
}
