import { keepPreviousData } from '@tanstack/react-query';
import type { z } from 'zod';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readCompleteQuery, readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { EvsOptionsWindow, type PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { PlanningEvs } from '../../core/contracts/planning.ts';
import { type PopPlace, popWorkspacePath } from '../../splice-plans/popWorkspaceQuery.ts';
import type { PopDraft } from './popDraft.ts';

/** What every part of a POP's planning works on. */
export interface PopWorkspaceProps {
  readonly place: PopPlace;
  readonly workspace: PopWorkspace;
  /** Reads the workspace anew; gives nothing when that failed. */
  readonly refresh: () => Promise<PopWorkspace | undefined>;
}

/** The splice units of the window, and those chosen already wherever they are. */
export function evsOptionsQuery(place: PopPlace, { evsFrom: from, evsPageSize: pageSize, evs }: PopDraft) {
  const { projectId, popId } = place;
  const numbers = evs.toSorted((a, b) => a - b).join();
  const path = joinPaths(popWorkspacePath(place), apiPath`/evs-options`);
  return {
    ...readQuery(
      queryKeys.reziz('evs-options', projectId, popId, from, pageSize, numbers),
      withQuery(path, { from, pageSize, numbers }),
      EvsOptionsWindow,
    ),
    staleTime: 0,
    refetchOnWindowFocus: false,
    placeholderData: keepPreviousData<EvsOptionsWindow>,
  };
}

const LookedAtEvs = PlanningEvs.pick({ number: true, occupancyConfirmedAt: true });

/** The splice units at a POP that nobody has looked at yet: nobody knows what is free there. */
export function unconfirmedEvsQuery({ projectId, popId }: PopPlace) {
  return {
    ...readCompleteQuery(
      queryKeys.reziz('evsPicker', 'planning', popId),
      withQuery(apiPath`/projects/${projectId}/planning/evs`, { popId }),
      LookedAtEvs,
    ),
    select: (units: readonly z.infer<typeof LookedAtEvs>[]) =>
      new Set(units.filter((evs) => !evs.occupancyConfirmedAt).map(({ number }) => number)),
    refetchInterval: repeatAfterFailure,
  };
}
