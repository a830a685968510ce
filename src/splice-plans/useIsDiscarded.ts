import type { UseQueryResult } from '@tanstack/react-query';
import type { MuffeSplicePlan, PopSplicePlan } from '../core/contracts/splicePlans.ts';
import { isRefusal } from '../editing/useShownRecord.ts';
import { useTechnicalChange } from './useTechnicalChange.ts';

/** Whether a draft that was on screen has been discarded together with its technical change. */
export function useIsDiscarded({
  data: plan,
  error,
}: Pick<UseQueryResult<MuffeSplicePlan | PopSplicePlan>, 'data' | 'error'>): boolean {
  const changeId = isRefusal(error) ? plan?.technicalChangeId : undefined;
  return useTechnicalChange(plan?.projectId, changeId)?.state === 'CANCELLED';
}
