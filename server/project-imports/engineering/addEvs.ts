/*
 * Adds a row for a new EVS, with an id made from its number, and returns the sentence that reports
 * it.
 */
import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Workbench } from '../workbook/Workbench.ts';

export function addEvs(bench: Workbench, { evsNumber, panelNumber }: ActionOf<'ADD_EVS'>): Sentence {
  const ids = new Set(bench.rows('EVS').map((row) => row.text('EvsId')));
  let id = `E-${evsNumber}`;
  // With `E-5` and `E-5a` taken, number 5 gets `E-5aa`.
  while (ids.has(id)) id += 'a';
  bench.add('EVS', { EvsId: id, EvsNumber: evsNumber, PanelNumber: panelNumber });
  return { code: 'EVS_ADDED', values: { evs: evsNumber } };
}
