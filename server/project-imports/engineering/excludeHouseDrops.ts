/*
 * Looks up the closure's splices that have the issue HOUSE_DROP_NO_OUTGOING_CABLE, rewrites their
 * rows on the bench and reports how many there were.
 */
import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { keyOf } from '../recordKeys.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { findRows } from './findRows.ts';

/** Turns a closure's splices that lead straight to houses into reserves for these houses. */
export function excludeHouseDrops(bench: Workbench, { muffeId }: ActionOf<'EXCLUDE_HOUSE_DROPS'>): Sentence {
  const muffe = bench.record('Muffe', muffeId);
  // The rows are searched by the closure's key, which is derived from its MuffeId cell rather than
  // from the id in the action.
  const key = keyOf('Muffe', muffe.text('MuffeId'));
  const rows = findRows(bench, 'SpliceMap', 'HOUSE_DROP_NO_OUTGOING_CABLE', key);
  // Without matching rows nothing changes, and the sentence reports a count of 0.
  for (const row of rows) bench.set(row, { SpliceType: 'RESERVE', ReviewStatus: 'CONFIRMED' });
  return { code: 'HOUSES_EXCLUDED', values: { muffe: muffe.text('Designation'), count: rows.length } };
}
