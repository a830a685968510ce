/*
 * Judges which tubes are dark from two server answers, the cable network and the paths through the
 * tubes' cables. Until the network is there, it reports no dark tubes; paths may still be
 * incomplete.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import { planningCablesQuery } from '../planningCablesQuery.ts';
import { findDarkTubes, type TubeLight } from './findDarkTubes.ts';
import type { UsedTube } from './PlanUse.ts';
import { useCablePaths } from './useLight.ts';

const unknown: TubeLight = { darkSources: new Map(), lacksPop: false };

/** Which of these tubes would bring a closure no light, as far as the server has said so. */
export function useDarkTubes(projectId: string, ownerId: string, tubes: readonly UsedTube[]): TubeLight {
  const { data: network } = useQuery({
    ...planningCablesQuery(projectId),
    refetchInterval: repeatAfterFailure,
  });
  // Tubes often share a cable, so each id is asked for once. The memo keeps the array stable for
  // useCablePaths.
  const cableIds = useMemo(() => [...new Set(tubes.map(({ connectionId }) => connectionId))], [tubes]);
  const paths = useCablePaths(projectId, cableIds);
  return useMemo(
    () => (network ? findDarkTubes(ownerId, tubes, network, paths) : unknown),
    [network, ownerId, tubes, paths],
  );
}
