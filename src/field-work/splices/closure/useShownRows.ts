import { useMemo, useState } from 'react';
import { useRetainedIds } from '../../../core/ui/useRetainedIds.ts';
import { type CompletionFilter, matchesCompletionFilter } from './completionFilter.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

export interface ShownRows {
  readonly filter: CompletionFilter;
  readonly isShown: (row: SpliceRow) => boolean;
  /** Was done already when the filter was pressed. */
  readonly isFolded: (row: SpliceRow) => boolean;
  readonly press: (filter: CompletionFilter) => void;
}

/** Which splices a filter shows. All keep their place until one is pressed: a second tap must not book the next splice. */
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
  // The same object until it shows other rows, so that nothing is drawn anew for it.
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
