/*
 * Loads the workspaces of a technical change's drafts and reduces them to the tube use that
 * following light needs. One hook finds the change through a plan and leaves that plan out; the
 * other does the loading for any list of plans.
 */
import { useQueries } from '@tanstack/react-query';
import { useMemo } from 'react';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { TechnicalChange } from '../../core/contracts/technicalChanges.ts';
import { ownerWorkspaceQuery } from '../ownerWorkspaceQuery.ts';
import { useTechnicalChange } from '../useTechnicalChange.ts';
import type { PlanUse } from './PlanUse.ts';

/**
 * One shared array, so that the memo depending on the plans isn't recomputed at every render.
 */
const none: TechnicalChange['plans'] = [];

/** The other drafts of the technical change that a plan belongs to: a cable that isn't laid yet leads to them. */
export function useDraftsTogether(projectId: string, plan: MuffeWorkspace['plan']): readonly PlanUse[] {
  // A plan that isn't a draft gets null here, and so ends up with no companions.
  const changeId = plan?.status === 'DRAFT' ? plan.technicalChangeId : null;
  const drafts = useDraftsOf(projectId, useTechnicalChange(projectId, changeId)?.plans ?? none);
  return useMemo(() => drafts.filter(({ planId }) => planId !== plan?.id), [drafts, plan]);
}

export interface DraftUse extends PlanUse {
  readonly planId: string;
}

/** How the drafts of a change use the tubes at their closures and POPs. */
export function useDraftsOf(projectId: string, plans: TechnicalChange['plans']): readonly DraftUse[] {
  const workspaces = useQueries({
    queries: plans.map((plan) => ({
      ...ownerWorkspaceQuery(projectId, plan),
      refetchInterval: repeatAfterFailure,
    })),
    combine: listWorkspaces,
  });
  return useMemo(
    () =>
      plans.flatMap(({ id: planId, popId, muffeId }, index) => {
        const workspace = workspaces[index];
        // Skips a workspace that hasn't arrived or holds another plan by now, so the result can be
        // shorter than the plans.
        if (workspace?.plan?.id !== planId) return [];
        const { cables, tubes, assignments: splices, reserves } = workspace;
        const reserved = new Set(reserves.map(({ tubeId }) => tubeId));
        return [{ planId, ownerId: popId ?? muffeId ?? '', cables, tubes, reserved, splices }];
      }),
    [plans, workspaces],
  );
}

type Workspace = MuffeWorkspace | PopWorkspace;

/**
 * Keeps undefined for missing answers, because workspaces are matched to plans by index.
 */
function listWorkspaces(answers: readonly { readonly data: Workspace | undefined }[]) {
  return answers.map(({ data }) => data);
}
