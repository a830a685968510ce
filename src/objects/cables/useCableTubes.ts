import { keepPreviousData, queryOptions, useQuery } from '@tanstack/react-query';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type CableConnection, CableTube } from '../../core/contracts/cables.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { cablePath } from '../../editing/cables/cablePath.ts';

const TubePage = pageOf(CableTube);

/** One page of a cable's tubes. Refetched when the cable has a new version. */
export function useCableTubes(cable: CableConnection, page: number) {
  return useQuery({ ...cableTubesQuery(cable, page), placeholderData: keepPreviousData });
}

/**
 * One page of a cable's tubes, with the version of the cable at which they were read. Tubes have no version of
 * their own. With a newer version of the cable, a rename could overwrite a colleague's name unnoticed.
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

export function allCableTubesQuery(cable: CableConnection) {
  return readAllQuery(
    queryKeys.reziz('cableTubes', cable.id, 'all', cable.version),
    joinPaths(cablePath(cable), apiPath`/tubes`),
    CableTube,
  );
}
