import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../core/api/readQuery.ts';
import type { TechnicalChange } from '../core/contracts/technicalChanges.ts';
import { technicalChangeQuery } from './technicalChangeQueries.ts';

/** The technical change that a draft belongs to, if it belongs to one. */
export function useTechnicalChange(
  projectId: string | undefined,
  changeId: string | null | undefined,
): TechnicalChange | undefined {
  const { data } = useQuery({
    ...technicalChangeQuery(projectId ?? 'none', changeId ?? 'none'),
    enabled: Boolean(projectId && changeId),
    // Colleagues may have discarded it since.
    staleTime: 0,
    refetchInterval: repeatAfterFailure,
  });
  return data;
}
