import type { KvzChecklistItem, KvzDetail } from '../contracts/kvz.ts';

/** What is ticked at a cabinet. Its cassettes are counted instead. */
export function listKvzItems({ checklist }: Pick<KvzDetail, 'checklist'>): KvzChecklistItem[] {
  return checklist.filter(({ item }) => item.code !== 'CASSETTES');
}
