import type { QueryClient } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { isFree, type PlanCablePlace, planTubesQuery } from '../planTubes.ts';
import { listTubePages, type TrunkTubes } from './placeOnEvs.ts';

/** Query options for data that a check relies on: never from the cache. */
export const askedAnew = { staleTime: 0, retry: false, networkMode: 'always' } as const;

/** Throws if the plan already uses one of the tubes, as the server would when saving. */
export async function requireFreeTubes(
  cache: QueryClient,
  place: PlanCablePlace,
  chosen: TrunkTubes,
): Promise<void> {
  const pages = await Promise.all(
    listTubePages(chosen).map((page) => cache.fetchQuery({ ...planTubesQuery(place, page), ...askedAnew })),
  );
  const freeIds = pages.flatMap(({ items }) => items.filter(isFree).map(({ id }) => id));
  if (!chosen.tubes.every(({ id }) => freeIds.includes(id))) {
    throw new ApiError(409, 'TUBE_ALREADY_ALLOCATED');
  }
}
