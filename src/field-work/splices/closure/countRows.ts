/*
 * Counts rows for the summary. Started rows count as remaining, blocked ones separately, and
 * `localPending` overlaps with the states instead of adding to them.
 */
import type { SpliceRow, SpliceSummary } from './MuffeSpliceModel.ts';

export function countRows(rows: readonly SpliceRow[]): Omit<SpliceSummary, 'reserveCount'> {
  const count = (...states: readonly SpliceRow['state'][]) =>
    rows.filter(({ state }) => states.includes(state)).length;
  return {
    required: rows.length,
    completed: count('COMPLETED'),
    remaining: count('REMAINING', 'STARTED'),
    blocked: count('BLOCKED'),
    localPending: rows.filter(({ localPending }) => localPending).length,
  };
}
