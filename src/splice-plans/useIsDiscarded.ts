import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../core/api/readQuery.ts';
import type { MuffeSplicePlan, PopSplicePlan } from '../core/contracts/splicePlans.ts';
import { isRefusal } from '../editing/useShownRecord.ts';
import { technicalChangeQuery } from './technicalChangeQueries.ts';

/** Whether a draft that was there has gone with the technical change that it belonged to. */
export function useIsDiscarded({
  data: plan,
  error,
}: Pick<UseQueryResult<MuffeSplicePlan | PopSplicePlan>, 'data' | 'error'>): boolean {
  const changeId = isRefusal(error) ? plan?.technicalChangeId : undefined;
  const { data: change } = useQuery({
    ...technicalChangeQuery(plan?.projectId ?? 'none', changeId ?? 'none'),
    enabled: Boolean(changeId),
    // What was read before that tells nothing of it.
    staleTime: 0,
    refetchInterval: repeatAfterFailure,
  });
  return Boolean(changeId) && change?.state === 'CANCELLED';
}
