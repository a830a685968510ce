import { queryOptions } from '@tanstack/react-query';
import { apiPath } from '../core/api/apiPath.ts';
import { createTurnstile } from '../core/api/createTurnstile.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readFor } from '../core/api/readFor.ts';
import { REQUEST_TIMEOUT_MS } from '../core/api/requestTimeout.ts';
import { apiFetch } from '../core/api/serverClient.ts';
import { WorkSummary } from '../core/contracts/work.ts';
import { useFollowedSummary } from '../offline/hooks/useFollowedList.ts';
import { useOfflineAwareQuery } from '../offline/hooks/useOfflineAwareQuery.ts';
import { findStoredPackage } from '../offline/packages/findStoredPackage.ts';
import { packageWorkSummary } from '../offline/work/packageWorkSummary.ts';

// A list of projects asks for many at once; three leave room for what the user does meanwhile.
const inTurn = createTurnstile(3);

/** How a project's work stands. Every screen reads the same entry of the query cache. */
export function useWorkSummary(projectId: string) {
  const summary = useOfflineAwareQuery(workSummaryQuery(projectId), (offline) => {
    const stored = findStoredPackage(offline, projectId);
    return stored && packageWorkSummary(stored);
  });
  useFollowedSummary(projectId, summary.data);
  return summary;
}

export function workSummaryQuery(projectId: string) {
  const path = apiPath`/projects/${projectId}/work?summary=true`;
  return queryOptions({
    queryKey: queryKeys.workSummary(projectId),
    queryFn: (query): Promise<WorkSummary> =>
      inTurn(async () => {
        // One that never answers would keep all others waiting.
        const signal = AbortSignal.any([query.signal, AbortSignal.timeout(REQUEST_TIMEOUT_MS)]);
        return readFor(query, WorkSummary, await apiFetch(path, { signal }), summaryLists);
      }, query.signal),
    retry: false,
  });
}

/** The lists that can do without an odd row. */
export const summaryLists = ['objects', 'activity', 'comments'] as const;
