import type { InvalidateQueryFilters, Query, QueryClient } from '@tanstack/react-query';
import { networkStatus } from '../platform/networkStatus.ts';
import { ApiError } from './ApiError.ts';
import type { ApiPath } from './apiPath.ts';
import { type QueryFamily, queryFamily, type RezizTopic } from './queryKeys.ts';
import { longList } from './readQuery.ts';
import {
  alsoRefreshed,
  planningTopics,
  refreshTable,
  rezizTopicsByPath,
  storedOnDevices,
  untouchedByCorrections,
} from './refreshTable.ts';

/**
 * What a write changes: an entry of `refreshTable`, 'correction' (anything except documents), 'everything' (an
 * applied import or accepted proposal) or 'preview'. A preview changes nothing, but one that was refused was based
 * on stale records.
 */
export type Changed =
  | Exclude<keyof typeof refreshTable, 'cable' | 'newCable' | 'delivery' | 'photoDelivery'>
  | 'correction'
  | 'everything'
  | 'preview';

/**
 * Refetches what a write has changed on the current screen. Also after a refused write, since newer data may have
 * caused the refusal.
 */
export async function refreshAfterWrite(
  cache: QueryClient,
  changed: Changed,
  path: ApiPath,
  error: unknown,
): Promise<void> {
  if (changed === 'preview' && !error) return;
  markStale(cache, changed === 'correction' || changed === 'preview' ? untouchedByCorrections : undefined);
  const hasNoAnswer = error instanceof ApiError && error.status === 0;
  if (hasNoAnswer || !networkStatus.isOnline()) return;
  if (changed === 'correction' || changed === 'everything' || changed === 'preview') {
    await invalidate(cache, { predicate: ({ state }) => state.isInvalidated });
  } else if (changed === 'fibre') await refreshFibreQueries(cache, path);
  else await refreshQueryFamilies(cache, refreshTable[changed]);
}

/**
 * Marks all data as stale except the session, since any of it may contain what has changed. Screens refetch stale
 * data when they are opened.
 */
export function markStale(cache: QueryClient, untouched: readonly QueryFamily[] = ['auth']): void {
  void cache.invalidateQueries({
    predicate: ({ queryKey }) => !untouched.includes(queryKey[0]),
    refetchType: 'none',
  });
}

/** Whether the write changes records that devices store for offline work. */
export function isStoredOnDevices(changed: Changed): boolean {
  if (changed === 'preview') return false;
  if (changed === 'correction' || changed === 'everything') return true;
  return refreshTable[changed].some((family) => storedOnDevices.includes(family));
}

/**
 * Refreshes after a write to a project, its members, a cabinet or its comments. Resolves when all shown data is
 * fresh.
 */
export function refreshProjectQueries(cache: QueryClient): Promise<void> {
  return refreshQueryFamilies(cache, refreshTable.project);
}

/**
 * Refreshes these query families; by default, those that change when manholes or closures are added, renamed or
 * connected.
 */
export async function refreshQueryFamilies(
  cache: QueryClient,
  families: readonly QueryFamily[] = refreshTable.network,
): Promise<void> {
  await Promise.all(
    withFollowers(families).map((family) => invalidate(cache, { queryKey: queryFamily(family) })),
  );
}

/** Refreshes the photos of a project after a photo, or the removal of a photo, has been delivered. */
export async function refreshPhotoQueries(cache: QueryClient, projectId: string): Promise<void> {
  await Promise.all(
    withFollowers(refreshTable.photoDelivery).map((family) =>
      cache.invalidateQueries({ queryKey: queryFamily(family, projectId) }),
    ),
  );
}

/** Returns the "reziz" topics that a write to this path makes stale; undefined if it can be any of them. */
export function staleRezizTopics(path: string): readonly RezizTopic[] | undefined {
  return rezizTopicsByPath.find(([pattern]) => pattern.test(path))?.[1];
}

async function refreshFibreQueries(cache: QueryClient, path: ApiPath): Promise<void> {
  if (/\/(cables|connections)(\/|$)/.test(path)) await refreshQueryFamilies(cache, refreshTable.cable);
  if (/\/cables$/.test(path)) await refreshQueryFamilies(cache, refreshTable.newCable);
  await refreshQueryFamilies(cache, refreshTable.fibre);
  if (/\/(cables|assignments|reserves|evs)(\/|$)/.test(path)) {
    const projectId = path.split('/')[2] ?? '';
    await invalidate(cache, { queryKey: queryFamily('objectSearch', projectId) });
    await invalidate(cache, { queryKey: queryFamily('cables-count', projectId) });
  }
  const ownTopics = staleRezizTopics(path);
  if (!ownTopics) return refreshQueryFamilies(cache, ['reziz']);
  const topics: readonly unknown[] = [...ownTopics, ...planningTopics];
  await invalidate(cache, {
    queryKey: queryFamily('reziz'),
    predicate: ({ queryKey }) => topics.includes(queryKey[1]),
  });
}

/** Like `invalidateQueries`, but doesn't wait until long lists are refetched. */
async function invalidate(cache: QueryClient, filters: InvalidateQueryFilters): Promise<void> {
  const { predicate = () => true } = filters;
  const isLong = ({ meta }: Query) => meta === longList.meta;
  void cache.invalidateQueries({ ...filters, predicate: (query) => isLong(query) && predicate(query) });
  await cache.invalidateQueries({ ...filters, predicate: (query) => !isLong(query) && predicate(query) });
}

function withFollowers(families: readonly QueryFamily[]): readonly QueryFamily[] {
  return [...new Set(families.flatMap((family) => [family, ...(alsoRefreshed[family] ?? [])]))];
}
