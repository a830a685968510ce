import { useQueries, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { ServerTrace } from '../../views/trace/chooseTrace.ts';
import { serverTraceQuery } from '../../views/trace/useServerTrace.ts';
import { planningCablesQuery } from '../planningCablesQuery.ts';
import { followLight } from './followLight.ts';
import type { PlanUse } from './PlanUse.ts';
import { type CablePaths, readPaths } from './readPaths.ts';
import { useDraftsTogether } from './useDraftsTogether.ts';

interface Choices extends Pick<PlanUse, 'reserved'>, Partial<Pick<PlanUse, 'splices'>> {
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
    (): PlanUse => ({ ownerId, cables, tubes, reserved, splices }),
    [ownerId, cables, tubes, reserved, splices],
  );
  const together = useDraftsTogether(projectId, plan);
  const uses = useMemo(() => [use, ...together], [use, together]);
  const surroundings = useSurroundings(projectId, uses, isChoosing);
  return useMemo(() => followLight(use, { ...surroundings, together }), [use, surroundings, together]);
}

/** What is to be known of the network to follow the light through these closures and POPs. */
export function useSurroundings(projectId: string, uses: readonly PlanUse[], isChoosing = false) {
  const { data: network } = useQuery({
    ...planningCablesQuery(projectId),
    refetchInterval: repeatAfterFailure,
  });
  const followed = useMemo(
    () => [...new Set(uses.flatMap((use) => listFollowed(use, isChoosing)))],
    [uses, isChoosing],
  );
  const paths = useCablePaths(projectId, followed);
  return useMemo(() => ({ network, paths }), [network, paths]);
}

/** Where the tubes of some cables lead to by the plans in force, as far as the server has said so. */
export function useCablePaths(
  projectId: string,
  cableIds: readonly string[],
): ReadonlyMap<string, CablePaths> {
  const layer = useOfflineLayer();
  const traces = useQueries({
    queries: cableIds.map((objectId) => ({
      ...serverTraceQuery({ projectId, kind: 'CableConnection', objectId }, layer),
      // Not every approval tells that they have changed.
      staleTime: 0,
      refetchInterval: repeatAfterFailure,
    })),
    combine: listTraces,
  });
  return useMemo(
    () =>
      new Map(
        cableIds.flatMap((id, index) => {
          const trace = traces[index];
          return trace ? [[id, readPaths(id, trace)] as const] : [];
        }),
      ),
    [cableIds, traces],
  );
}

/** Ids of the cables on which something depends on what is planned further on. A cabinet is an end. */
function listFollowed({ cables, tubes, reserved, splices }: PlanUse, isChoosing: boolean): readonly string[] {
  const used = new Set(
    splices.flatMap(({ sourceTubeId, targetTubeId = '' }) => [sourceTubeId, targetTubeId]),
  );
  const usedCables = new Set(
    tubes.flatMap(({ id, connectionId }) => (used.has(id) || reserved.has(id) ? [connectionId] : [])),
  );
  return cables.filter(({ id, kvzId }) => !kvzId && (isChoosing || usedCables.has(id))).map(({ id }) => id);
}

function listTraces(answers: readonly { readonly data: ServerTrace | undefined }[]) {
  return answers.map(({ data }) => data?.trace);
}
