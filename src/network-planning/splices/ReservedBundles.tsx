import { useMemo } from 'react';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { createTubeWalk } from '../../splice-plans/light/followTube.ts';
import { indexUse } from '../../splice-plans/light/TubeUse.ts';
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
  const use = { ownerId: cabinet.id, cables: [cable], tubes: [], reserved: new Set<string>(), splices: [] };
  const followTube = createTubeWalk([indexUse(use)], paths);
  const kept = activeGroups
    .toSorted((a, b) => a - b)
    .flatMap((number) => {
      const end = followTube({ connectionId: cable.id, number }, cabinet.id);
      return end.type === 'KEPT' ? [{ number, keptAt: end.point }] : [];
    });
  const unlitPoints = [...groupBy(kept, ({ keptAt }) => keptAt.id).values()].map((group) => ({
    endpoint: cabinet,
    tubes: { cable, numbers: group.map(({ number }) => number) },
    keptAt: group[0]?.keptAt,
  }));
  return <UnlitPoints unlitPoints={unlitPoints} />;
}
