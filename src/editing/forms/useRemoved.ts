import { useLocation } from 'react-router';
import { useHeldWhileDirty } from './useHeldWhileDirty.ts';

/**
 * Returns the records of an object that have disappeared while the page contains unsaved input, since the input may be
 * about them. The office may have replaced a cable or a splice plan. `records` must be memoized.
 */
export function useRemoved<Item>(
  objectId: string,
  records: readonly Item[],
  identify: (record: Item) => string,
): readonly Item[] {
  const former = useHeldWhileDirty(records, `${useLocation().pathname} ${objectId}`);
  if (former === records) return [];
  const ids = new Set(records.map(identify));
  return former.filter((record) => !ids.has(identify(record)));
}
