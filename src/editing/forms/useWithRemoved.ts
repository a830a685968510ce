import { useLocation } from 'react-router';
import { useHeldWhileDirty } from './useHeldWhileDirty.ts';

/**
 * Returns the records, followed by those that have disappeared while the page contains unsaved input, since the input
 * may be about them. The office may have replaced a cable or a splice plan. `records` must be memoized.
 */
export function useWithRemoved<Item>(
  records: readonly Item[],
  identify: (record: Item) => string,
): readonly Item[] {
  const former = useHeldWhileDirty(records, useLocation().pathname);
  if (former === records) return records;
  const ids = new Set(records.map(identify));
  return [...records, ...former.filter((record) => !ids.has(identify(record)))];
}
