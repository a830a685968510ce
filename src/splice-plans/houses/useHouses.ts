import { useQueries, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { MuffeDetail } from '../../core/contracts/muffe.ts';
import { planningCablesQuery } from '../planningCablesQuery.ts';
import { type Houses, readHouses } from './readHouses.ts';

/**
 * The houses at a closure, or none without one. Signal paths tell of them only where a plan is in force, and a first draft is
 * made without.
 */
export function useHouses(projectId: string, muffeId: string | undefined): Houses {
  const [muffe] = useQueries({
    queries: (muffeId ? [muffeId] : []).map((id) => houseDropsQuery(projectId, id)),
  });
  const drops = muffe?.data?.houseDropDocumentation;
  const { data: network } = useQuery({
    ...planningCablesQuery(projectId),
    enabled: Boolean(drops?.length),
    refetchInterval: repeatAfterFailure,
  });
  return useMemo(() => {
    const cables = network?.filter(({ ends }) => ends.some(({ endpoint }) => endpoint.id === muffeId));
    return readHouses(drops ?? [], cables ?? []);
  }, [drops, network, muffeId]);
}

const HouseDrops = MuffeDetail.pick({ houseDropDocumentation: true });

function houseDropsQuery(projectId: string, muffeId: string) {
  const path = apiPath`/projects/${projectId}/muffen/${muffeId}`;
  return {
    ...readQuery(queryKeys.reziz('houses', muffeId), path, HouseDrops),
    refetchInterval: repeatAfterFailure,
  };
}
