import { useMemo } from 'react';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { createTubeWalk } from '../../splice-plans/light/followTube.ts';
import { UnlitPoints } from '../../splice-plans/light/UnlitPoints.tsx';
import { useCablePaths } from '../../splice-plans/light/useLight.ts';

interface Props {
  readonly cable: PlanningCable;
  /** Numbers of the tubes that its cabinet is to use. */
  readonly activeGroups: readonly number[];
}

/** Says which of them get no light: a plan in force keeps them in reserve somewhere on the way. */
export function ReservedBundles({ cable, activeGroups }: Props) {
  const cableIds = useMemo(() => [cable.id], [cable.id]);
  const paths = useCablePaths(cable.projectId, cableIds);
  const cabinet = cable.ends.map(({ endpoint }) => endpoint).find(({ type }) => type === 'KVZ');
  if (!cabinet) return null;
  const followTube = createTubeWalk([], paths);
  const here = { ownerId: cabinet.id, cableById: new Map([[cable.id, cable]]) };
  const unlitPoints = activeGroups.flatMap((number) => {
    const end = followTube({ connectionId: cable.id, number }, here);
    const tubes = { cable, numbers: [number] };
    return end.type === 'KEPT' ? [{ endpoint: cabinet, tubes, keptAt: end.point }] : [];
  });
  return <UnlitPoints unlitPoints={unlitPoints} />;
}
