import type { QueryClient } from '@tanstack/react-query';
import { networkStatus } from '../platform/networkStatus.ts';
import { ApiError } from './ApiError.ts';
import type { ApiPath } from './apiPath.ts';
import { type QueryFamily, queryFamily, type RezizTopic } from './queryKeys.ts';
import {
  planningTopics,
  readWithList,
  refreshTable,
  rezizTopicsByPath,
  storedOnDevices,
  untouchedByCorrections,
} from './refreshTable.ts';

/**
 * What a write changes, as the refresh table names it. A correction can change anything but documents, an import that is
 * applied or a proposal that is accepted everything. A preview changes nothing; one that was refused asked about old records.
 */
export type Changed =
  | Exclude<keyof typeof refreshTable, 'cable' | 'newCable' | 'delivery' | 'photoDelivery'>
  | 'correction'
  | 'everything'
  | 'preview';

/** Reads anew what a write has changed, also after a refused one: what stood in its way may be new, too. */
export async function refreshAfterWrite(
  cache: QueryClient,
  changed: Changed,
  path: ApiPath,
  error: unknown,
): Promise<void> {
  const hasNoAnswer = error instanceof ApiError && error.status === 0;
  if (changed === 'correction' || changed === 'everything' || changed === 'preview') {
    if (changed === 'preview' && !error) return;
    const untouched = changed === 'everything' ? (['auth'] as const) : untouchedByCorrections;
    await refreshAllRecords(cache, untouched, hasNoAnswer || !networkStatus.isOnline());
  } else if (hasNoAnswer || !networkStatus.isOnline()) {
    await markStale(cache, changed === 'fibre' ? ['reziz', 'muffe'] : refreshTable[changed]);
  } else if (changed === 'fibre') await refreshFibreQueries(cache, path);
  else await refreshQueryFamilies(cache, refreshTable[changed]);
}

/** Whether the write changes what devices take along for work without a network. */
export function isStoredOnDevices(changed: Changed): boolean {
  if (changed === 'preview') return false;
  if (changed === 'correction' || changed === 'everything') return true;
  return refreshTable[changed].some((family) => storedOnDevices.includes(family));
}

async function refreshAllRecords(
  cache: QueryClient,
  untouched: readonly QueryFamily[],
  isAway: boolean,
): Promise<void> {
  await cache.invalidateQueries({
    predicate: ({ queryKey }) => !untouched.includes(queryKey[0]),
    refetchType: isAway ? 'none' : 'active',
  });
}

/** After a write to a project, its members, a cabinet or its comments. Done when all that is shown is fresh. */
export function refreshProjectQueries(cache: QueryClient): Promise<void> {
  return refreshQueryFamilies(cache, refreshTable.project);
}

/** After a write to a manhole or a closure; without families, after one that adds, names or connects them. */
export async function refreshQueryFamilies(
  cache: QueryClient,
  families: readonly QueryFamily[] = refreshTable.network,
): Promise<void> {
  await Promise.all(
    withFollowers(families).map((family) => cache.invalidateQueries({ queryKey: queryFamily(family) })),
  );
}

/** After a photo of this project, or the removal of one, has arrived. */
export async function refreshPhotoQueries(cache: QueryClient, projectId: string): Promise<void> {
  await Promise.all(
    withFollowers(refreshTable.photoDelivery).map((family) =>
      cache.invalidateQueries({ queryKey: queryFamily(family, projectId) }),
    ),
  );
}

/** Which "reziz" queries a write to this path makes stale. Without an answer it is all of them. */
export function staleRezizTopics(path: string): readonly RezizTopic[] | undefined {
  return rezizTopicsByPath.find(([pattern]) => pattern.test(path))?.[1];
}

async function refreshFibreQueries(cache: QueryClient, path: ApiPath): Promise<void> {
  if (/\/(cables|connections)(\/|$)/.test(path)) await refreshQueryFamilies(cache, refreshTable.cable);
  if (/\/cables$/.test(path)) await refreshQueryFamilies(cache, refreshTable.newCable);
  await refreshQueryFamilies(cache, refreshTable.fibre);
  if (/\/(cables|assignments|reserves|evs)(\/|$)/.test(path)) {
    const projectId = path.split('/')[2] ?? '';
    await cache.invalidateQueries({ queryKey: queryFamily('objectSearch', projectId) });
    await cache.invalidateQueries({ queryKey: queryFamily('cables-count', projectId) });
  }
  const ownTopics = staleRezizTopics(path);
  if (!ownTopics) return refreshQueryFamilies(cache, ['reziz']);
  const topics: readonly unknown[] = [...ownTopics, ...planningTopics];
  await cache.invalidateQueries({
    queryKey: queryFamily('reziz'),
    predicate: ({ queryKey }) => topics.includes(queryKey[1]),
  });
}

/** Without a server nothing is fetched in vain; the next successful fetch brings the rest. */
async function markStale(cache: QueryClient, families: readonly QueryFamily[]): Promise<void> {
  await Promise.all(
    withFollowers(families).map((family) =>
      cache.invalidateQueries({ queryKey: queryFamily(family), refetchType: 'none' }),
    ),
  );
}

function withFollowers(families: readonly QueryFamily[]): readonly QueryFamily[] {
  return [...new Set(families.flatMap((family) => [family, ...(readWithList[family] ?? [])]))];
}
