import { keepPreviousData } from '@tanstack/react-query';
import type { z } from 'zod';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readCompleteQuery, readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { EvsOptionsWindow, type PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { PlanningEvs } from '../../core/contracts/planning.ts';
import { type PopPlace, popWorkspacePath } from '../../splice-plans/popWorkspaceQuery.ts';
import type { PopDraft } from './popDraft.ts';

/** Props of all components that plan a POP. */
export interface PopWorkspaceProps {
  readonly place: PopPlace;
  readonly workspace: PopWorkspace;
  /** Refetches the workspace. Resolves to undefined if that fails. */
  readonly refresh: () => Promise<PopWorkspace | undefined>;
}

/** Fetches the splice units of the shown range, and the selected ones wherever they are. */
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

/** Fetches the numbers of splice units whose occupancy is unconfirmed: their free positions are unknown. */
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
