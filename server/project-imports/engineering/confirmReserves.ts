/*
 * Marks the chosen reserve rows as confirmed, leaving out those with mistakes. The whole selection
 * is made before the first write, so all rows are judged against the same state.
 */
import type { ActionOf, ReserveSheet } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { chooseSound } from './chooseSound.ts';
import { findMuffeReserve, findPopReserve } from './findReserve.ts';

/** Confirms undecided tubes as reserves. */
export function confirmReserves(
  bench: Workbench,
  { rows }: Pick<ActionOf<'CONFIRM_RESERVES_BULK'>, 'rows'>,
): Sentence {
  const sound = chooseSound(bench, rows);
  for (const { sheet, row } of sound) keepReserve(bench, sheet, row);
  return { code: 'RESERVES_CONFIRMED', values: { count: sound.length } };
}

function keepReserve(bench: Workbench, sheet: ReserveSheet, row: number): void {
  const ReviewStatus = 'CONFIRMED';
  // A closure's row needs just the review status, while a POP's row also gets its reserve status
  // set.
  if (sheet === 'SpliceMap') bench.set(findMuffeReserve(bench, row), { ReviewStatus });
  else bench.set(findPopReserve(bench, row), { ReserveStatus: 'RESERVE', ReviewStatus });
}
