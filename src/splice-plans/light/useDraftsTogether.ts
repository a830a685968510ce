import { type FetchQueryOptions, useQueries } from '@tanstack/react-query';
import { useMemo } from 'react';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { TechnicalChange } from '../../core/contracts/technicalChanges.ts';
import { muffeWorkspaceQuery } from '../muffeWorkspaceQuery.ts';
import { popWorkspaceQuery } from '../popWorkspaceQuery.ts';
import { technicalChangeQuery } from '../technicalChangeQueries.ts';
import type { TubeUse } from './TubeUse.ts';

const none: TechnicalChange['plans'] = [];

/** The other drafts of the technical change that a plan belongs to: a cable that isn't laid yet leads to them. */
export function useDraftsTogether(projectId: string, plan: MuffeWorkspace['plan']): readonly TubeUse[] {
  const changeId = plan?.status === 'DRAFT' ? plan.technicalChangeId : null;
  const changeIds: readonly string[] = changeId ? [changeId] : [];
  const [change] = useQueries({ queries: changeIds.map((id) => technicalChangeQuery(projectId, id)) });
  const drafts = useDraftsOf(projectId, change?.data?.plans ?? none);
  return useMemo(() => drafts.filter(({ planId }) => planId !== plan?.id), [drafts, plan]);
}

export interface DraftUse extends TubeUse {
  readonly planId: string;
}

/** How the drafts of a change use the tubes at their closures and POPs. */
export function useDraftsOf(projectId: string, plans: TechnicalChange['plans']): readonly DraftUse[] {
  const workspaces = useQueries({
    queries: plans.map((plan) => ({
      ...workspaceQueryOf(projectId, plan),
      refetchInterval: repeatAfterFailure,
    })),
    combine: listWorkspaces,
  });
  return useMemo(
    () =>
      plans.flatMap(({ id: planId, popId, muffeId }, index) => {
        const workspace = workspaces[index];
        if (workspace?.plan?.id !== planId) return [];
        const { cables, tubes, assignments: splices, reserves } = workspace;
        const reserved = new Set(reserves.map(({ tubeId }) => tubeId));
        return [{ planId, ownerId: popId ?? muffeId ?? '', cables, tubes, reserved, splices }];
      }),
    [plans, workspaces],
  );
}

type Workspace = MuffeWorkspace | PopWorkspace;

function workspaceQueryOf(projectId: string, { popId, muffeId }: TechnicalChange['plans'][number]) {
  const query = popId
    ? popWorkspaceQuery({ projectId, popId })
    : muffeWorkspaceQuery(projectId, muffeId ?? '');
  return query as FetchQueryOptions<Workspace, Error, Workspace>;
}

function listWorkspaces(answers: readonly { readonly data: Workspace | undefined }[]) {
  return answers.map(({ data }) => data);
}
