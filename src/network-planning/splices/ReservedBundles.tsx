import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { cableAllocationsQuery } from '../../editing/cables/cableQueries.ts';
import { UnlitPoints } from '../../splice-plans/light/UnlitPoints.tsx';

interface Props {
  readonly cable: PlanningCable;
  /** Numbers of the tubes that its cabinet is to use. */
  readonly activeGroups: readonly number[];
}

/** Says which of them get no light: the plan in force keeps them in reserve where the cable comes from. */
export function ReservedBundles({ cable, activeGroups }: Props) {
  const { data } = useQuery({
    ...cableAllocationsQuery(cable),
    // Not every approval tells that they have changed.
    staleTime: 0,
    refetchInterval: repeatAfterFailure,
  });
  const endpoints = cable.ends.map(({ endpoint }) => endpoint);
  const cabinet = endpoints.find(({ type }) => type === 'KVZ');
  const source = endpoints.find(({ type }) => type !== 'KVZ');
  const reserved = new Set(data?.plans.flatMap((plan) => plan.reserved));
  const numbers = activeGroups.filter((number) => reserved.has(number)).toSorted((a, b) => a - b);
  if (!cabinet || numbers.length === 0) return null;
  return <UnlitPoints unlitPoints={[{ endpoint: cabinet, tubes: { cable, numbers }, keptAt: source }]} />;
}
