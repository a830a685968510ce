import type { QueryClient } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { isFree, type PlanCablePlace, planTubesQuery } from '../planTubes.ts';
import { listTubePages, type TrunkTubes } from './placeOnEvs.ts';

/** What a check rests on is asked anew each time. */
export const askedAnew = { staleTime: 0, retry: false, networkMode: 'always' } as const;

/** Refuses tubes that the plan has put to use, as saving would. */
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
