import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import { planningCablesQuery } from '../planningCablesQuery.ts';
import type { Light } from './followLight.ts';
import { createTubeWalk } from './followTube.ts';
import { judgeTubes } from './judgeTubes.ts';
import { listLitFrom } from './listLitFrom.ts';
import { measureDistances } from './measureDistances.ts';
import { indexUse, type UsedTube } from './TubeUse.ts';
import { useCablePaths } from './useLight.ts';

/** Which of these tubes would bring a closure no light by the plans in force, its own among them. */
export function useDarkTubes(
  projectId: string,
  ownerId: string,
  tubes: readonly UsedTube[],
): Pick<Light, 'darkSources' | 'lacksPop'> {
  const { data: network } = useQuery({
    ...planningCablesQuery(projectId),
    refetchInterval: repeatAfterFailure,
  });
  const cableIds = useMemo(() => [...new Set(tubes.map(({ connectionId }) => connectionId))], [tubes]);
  const paths = useCablePaths(projectId, cableIds);
  return useMemo(() => {
    if (!network) return { darkSources: new Map(), lacksPop: false };
    const cables = network.filter(({ ends }) => ends.some(({ endpoint }) => endpoint.id === ownerId));
    const distances = measureDistances(network);
    const use = indexUse({ ownerId, cables, tubes, reserved: new Set(), splices: [] });
    const litFromHere = listLitFrom(ownerId, cables, network, distances);
    const { darkSources } = judgeTubes(use, createTubeWalk([], paths), litFromHere);
    return { darkSources, lacksPop: !distances.has(ownerId) };
  }, [network, ownerId, tubes, paths]);
}
