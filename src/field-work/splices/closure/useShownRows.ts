import { useMemo, useState } from 'react';
import { useRetainedIds } from '../../../core/ui/useRetainedIds.ts';
import { type CompletionFilter, matchesCompletionFilter } from './completionFilter.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

export interface ShownRows {
  readonly filter: CompletionFilter;
  readonly isShown: (row: SpliceRow) => boolean;
  /**
   * Whether the splice is folded away. Only the filter "ALL" folds splices: those that were already done when the
   * closure was opened or the filter last clicked.
   */
  readonly isFolded: (row: SpliceRow) => boolean;
  readonly press: (filter: CompletionFilter) => void;
}

/**
 * Returns which splices the filter shows. A marked splice stays in position until the user clicks a filter: if the
 * next splice moved up, a second tap would mark that one.
 */
export function useShownRows(rows: readonly SpliceRow[], muffeId: string): ShownRows {
  const [pressed, setPressed] = useState<{ filter: CompletionFilter; count: number }>({
    filter: 'ALL',
    count: 0,
  });
  const { filter, count } = pressed;
  const isAll = filter === 'ALL';
  const retainedIds = useRetainedIds(
    rows.filter((row) => matchesCompletionFilter(row, isAll ? 'REMAINING' : filter)).map(({ id }) => id),
    `${muffeId} ${count}`,
  );
  // Memoized, so that nothing rerenders until other rows are shown.
  return useMemo(
    () => ({
      filter,
      isShown: ({ id }) => isAll || retainedIds.has(id),
      isFolded: ({ id }) => isAll && !retainedIds.has(id),
      press: (next) => setPressed({ filter: next, count: count + 1 }),
    }),
    [filter, isAll, retainedIds, count],
  );
}
