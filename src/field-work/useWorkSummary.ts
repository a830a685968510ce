import { queryOptions } from '@tanstack/react-query';
import { apiPath } from '../core/api/apiPath.ts';
import { createConcurrencyLimit } from '../core/api/createConcurrencyLimit.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { apiFetch } from '../core/api/serverClient.ts';
import { readAnswer } from '../core/contracts/readAnswer.ts';
import { WorkFigures } from '../core/contracts/work.ts';
import { useOfflineAwareQuery } from '../offline/hooks/useOfflineAwareQuery.ts';
import { useRefreshStoredSummary } from '../offline/hooks/useRefreshStoredData.ts';
import { findStoredPackage } from '../offline/packages/findStoredPackage.ts';
import { packageWorkSummary } from '../offline/work/packageWorkSummary.ts';

// A list of projects fetches many summaries at the same time. The limit leaves connections for what the user does
// next.
const runLimited = createConcurrencyLimit(3);

/** The work summary of a project. All screens share one query cache entry. */
export function useWorkSummary(projectId: string) {
  const summary = useOfflineAwareQuery(workSummaryQuery(projectId), (offline) => {
    const stored = findStoredPackage(offline, projectId);
    return stored && packageWorkSummary(stored);
  });
  useRefreshStoredSummary(projectId, summary.data);
  return summary;
}

export function workSummaryQuery(projectId: string) {
  return queryOptions({
    queryKey: queryKeys.workSummary(projectId),
    queryFn: ({ signal }) => fetchWorkSummary(projectId, signal),
    retry: false,
  });
}

function fetchWorkSummary(projectId: string, signal: AbortSignal): Promise<WorkFigures> {
  const path = apiPath`/projects/${projectId}/work?summary=true`;
  return runLimited(async () => readAnswer(WorkFigures, await apiFetch(path, { signal })), signal);
}
