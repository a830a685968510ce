import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../core/api/readQuery.ts';
import type { TechnicalChange } from '../core/contracts/technicalChanges.ts';
import { technicalChangeQuery } from './technicalChangeQueries.ts';

/** Returns the technical change that a draft belongs to; undefined if there is none. */
export function useTechnicalChange(
  projectId: string | undefined,
  changeId: string | null | undefined,
): TechnicalChange | undefined {
  const { data } = useQuery({
    ...technicalChangeQuery(projectId ?? 'none', changeId ?? 'none'),
    enabled: Boolean(projectId && changeId),
    // Another user may have discarded the change since it was fetched.
    staleTime: 0,
    refetchInterval: repeatAfterFailure,
  });
  return data;
}
