import { keepPreviousData, queryOptions, useQuery } from '@tanstack/react-query';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type CableConnection, CableTube } from '../../core/contracts/cables.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { cablePath } from '../../editing/cables/cablePath.ts';

const TubePage = pageOf(CableTube);

/** One page of a cable's tubes as of the last writes to it. */
export function useCableTubes(cable: CableConnection, page: number) {
  return useQuery({ ...cableTubesQuery(cable, page), placeholderData: keepPreviousData });
}

/**
 * One page of a cable's tubes, with the cable's version that it was read at: tubes have none of their own, and a newer one
 * would let a name overwrite a colleague's unseen.
 */
export function cableTubesQuery(cable: CableConnection, page: number) {
  const { version } = cable;
  const path = joinPaths(cablePath(cable), apiPath`/tubes?page=${page}`);
  return queryOptions({
    queryKey: queryKeys.reziz('cableTubes', cable.id, page, version),
    queryFn: async ({ signal }) => ({
      ...readAnswer(TubePage, await apiFetch(path, { signal })),
      version,
    }),
  });
}
