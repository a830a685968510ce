import type { QueryClient } from '@tanstack/react-query';
import { ApiError } from '../core/api/ApiError.ts';
import { networkNotice } from '../core/platform/networkNotice.ts';
import { refreshQueryFamilies } from './queryKeys.ts';
import { staleRezizTopics } from './staleRezizTopics.ts';

/** Brings what is shown up to date after a write to cables, ducts, POPs or splice plans, also after a refused one. */
export async function refreshAfterWrite(cache: QueryClient, path: string, error: unknown): Promise<void> {
  const hasNoAnswer = error instanceof ApiError && error.status === 0;
  if (hasNoAnswer || !networkNotice.isOnline()) {
    await markStale(cache);
    return;
  }

  // Cabinets complain about markers and labels that are missing at their cables.
  if (path.includes('/cables/')) await refreshQueryFamilies(cache, ['materials', 'kvz']);
  await refreshQueryFamilies(cache, ['muffe', 'works', 'muffen', 'history', 'muffeComments']);
  if (/\/(cables|assignments|reserves|evs)(\/|$)/.test(path)) {
    const projectId = path.split('/')[2];
    await cache.invalidateQueries({ queryKey: ['objectSearch', projectId] });
  }
  const topics: readonly string[] | undefined = staleRezizTopics(path);
  await cache.invalidateQueries({
    queryKey: ['reziz'],
    predicate: ({ queryKey }) => topics?.includes(String(queryKey[1])) ?? true,
  });
}

/** Without a server nothing is fetched in vain; the next successful fetch brings the rest. */
async function markStale(cache: QueryClient): Promise<void> {
  await cache.invalidateQueries({ queryKey: ['reziz'], refetchType: 'none' });
  await cache.invalidateQueries({ queryKey: ['muffe'], refetchType: 'none' });
}
