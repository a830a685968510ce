/*
 * Filters splices by completion alone, so started ones match REMAINING just like those that nobody
 * has begun.
 */
import type { SpliceRow } from './MuffeSpliceModel.ts';

export type CompletionFilter = 'ALL' | 'REMAINING' | 'COMPLETED';

/** Blocked splices count as remaining. */
export function matchesCompletionFilter(
  { state }: Pick<SpliceRow, 'state'>,
  filter: CompletionFilter,
): boolean {
  return filter === 'ALL' || (state === 'COMPLETED') === (filter === 'COMPLETED');
}
