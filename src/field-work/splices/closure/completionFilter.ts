import type { SpliceRow } from './MuffeSpliceModel.ts';

export type CompletionFilter = 'ALL' | 'REMAINING' | 'COMPLETED';

/** What is blocked remains to be done. */
export function matchesCompletionFilter(
  { state }: Pick<SpliceRow, 'state'>,
  filter: CompletionFilter,
): boolean {
  return filter === 'ALL' || (state === 'COMPLETED') === (filter === 'COMPLETED');
}
