import { useQueries, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { CableAllocations } from '../../core/contracts/cables.ts';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { cableAllocationsQuery } from '../../editing/cables/cableQueries.ts';
import { planningCablesQuery } from '../planningCablesQuery.ts';
import { followLight, type TubeUse } from './followLight.ts';

interface Choices extends Pick<TubeUse, 'reserved'>, Partial<Pick<TubeUse, 'splices'>> {
  /** Somebody is about to splice, and wants to know which tubes bring light. */
  readonly isChoosing?: boolean;
}

export interface PlannedPlace {
  readonly projectId: string;
  /** Of the closure or POP. */
  readonly ownerId: string;
  readonly workspace: MuffeWorkspace | PopWorkspace;
}

/** Where light goes by a plan, and who gets none. Until the whole network is there, only the next points are known. */
export function useLight({ projectId, ownerId, workspace }: PlannedPlace, choices: Choices) {
  const { cables, tubes, assignments, plan } = workspace;
  const { reserved, splices = assignments, isChoosing = false } = choices;
  const use = useMemo(
    (): TubeUse => ({ ownerId, cables, tubes, reserved, splices }),
    [ownerId, cables, tubes, reserved, splices],
  );

  // To a closure at the end of its branch comes one cable, and only cabinets hang on it.
  const between = useMemo(() => cables.filter(({ kvzId }) => !kvzId), [cables]);
  const isPop = between.some(({ popId }) => popId === ownerId);
  const { data: network = cables } = useQuery({
    ...planningCablesQuery(projectId),
    refetchInterval: repeatAfterFailure,
    enabled: between.length > (isPop ? 0 : 1),
  });

  const usedCables = useMemo(() => {
    const usedIds = listUsedCables(use);
    return between.filter(({ id }) => isChoosing || usedIds.has(id));
  }, [between, use, isChoosing]);
  const allocations = useQueries({
    // Not every approval tells that they have changed.
    queries: usedCables.map((cable) => ({
      ...cableAllocationsQuery(cable),
      staleTime: 0,
      refetchInterval: repeatAfterFailure,
    })),
    combine: listPlans,
  });
  return useMemo(() => {
    const isBeyond = ({ planId }: Allocation) => planId !== plan?.id && planId !== plan?.replacesPlanId;
    const usesBeyond = usedCables.flatMap(({ id }, index) => {
      const beyond = allocations[index]?.find(isBeyond);
      return beyond ? [[id, beyond] as const] : [];
    });
    return followLight(use, { network, usesBeyond: new Map(usesBeyond) });
  }, [use, network, usedCables, allocations, plan]);
}

/** Ids of the cables of which a tube is spliced on or in reserve. */
function listUsedCables({ tubes, reserved, splices }: TubeUse): ReadonlySet<string> {
  const sources = new Set(splices.map(({ sourceTubeId }) => sourceTubeId));
  const used = tubes.filter(({ id }) => sources.has(id) || reserved.has(id));
  return new Set(used.map(({ connectionId }) => connectionId));
}

type Allocation = CableAllocations['plans'][number];

function listPlans(answers: readonly { readonly data: CableAllocations | undefined }[]) {
  return answers.map(({ data }) => data?.plans ?? []);
}
