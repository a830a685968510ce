import { useQuery, useQueryClient } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { readUserId } from '../../core/api/readUserId.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import { useRefreshStoredList, useRefreshStoredWork } from '../../offline/hooks/useRefreshStoredData.ts';

/** A malformed record in one of these lists is dropped, and the others are still shown. */
export const WORK_LISTS = ['objects', 'objects.assignments', 'snapshots', 'cables'] as const;

/** The server's list of remaining work in a project. All lists of the project share one query cache entry. */
export function useRemainingWorkQuery(projectId: string) {
  const userId = readUserId(useQueryClient());
  const query = useQuery({
    ...remainingWorkQuery(projectId, userId),
    staleTime: 15_000,
    refetchInterval: 30_000,
  });
  useRefreshStoredWork(query.data?.objects, projectId);
  useRefreshStoredList('objects', query.data?.objects, projectId);
  return query;
}

export function remainingWorkQuery(projectId: string, userId: string | undefined) {
  return readQuery(
    queryKeys.remainingWork(projectId, userId),
    apiPath`/projects/${projectId}/work/remaining`,
    WorkPackage,
    { lists: WORK_LISTS, timeoutMs: LONG_REQUEST_TIMEOUT_MS },
  );
}
