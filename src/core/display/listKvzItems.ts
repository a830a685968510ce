import type { KvzChecklistItem, KvzDetail } from '../contracts/kvz.ts';

/** Returns the checklist items of a cabinet, except its cassettes, which are counted instead of checked. */
export function listKvzItems({ checklist }: Pick<KvzDetail, 'checklist'>): KvzChecklistItem[] {
  return checklist.filter(({ item }) => item.code !== 'CASSETTES');
}
