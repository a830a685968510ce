import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAnswerForQuery } from '../../core/api/readAnswerForQuery.ts';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { RouteTrace, type TraceKind } from '../../core/contracts/routeTrace.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { lacksSplice, listDeliveredSplices, type ServerTrace } from './chooseTrace.ts';

export interface TracedObject {
  readonly projectId: string;
  readonly kind: TraceKind;
  readonly objectId: string;
  readonly tubeId?: string | undefined;
  readonly assignmentId?: string | undefined;
}

const FRESH_MS = 15_000;

/** Fetches signal paths from the server while a panel is open. All panels of an object share the answer. */
export function useServerTrace(
  traced: TracedObject,
  operations: readonly QueuedOperation[],
  isOpen: boolean,
): { readonly query: UseQueryResult<ServerTrace>; readonly isAsked: boolean } {
  const layer = useOfflineLayer();
  const { localOnly } = useOfflineData();
  const isOnline = useIsOnline();
  const isAsked = isOpen && !localOnly && isOnline;
  const { projectId, kind, objectId, tubeId, assignmentId } = traced;
  const path = withQuery(apiPath`/projects/${projectId}/trace/${kind}/${objectId}`, { tubeId, assignmentId });
  const query = useQuery({
    queryKey: queryKeys.routeTrace(projectId, kind, objectId, tubeId, assignmentId),
    queryFn: async (question): Promise<ServerTrace> => {
      // Read the queue before the request: the answer may lack splices that are delivered while it is in flight. If the
      // queue can't be read, no splice counts as delivered.
      const queue = layer.getVaultUserId() ? await layer.listOperations().catch(() => []) : [];
      const answer = await apiFetch(path, { signal: question.signal, timeoutMs: LONG_REQUEST_TIMEOUT_MS });
      const trace = readAnswerForQuery(question, RouteTrace, answer, ['routes']);
      return { trace: { ...trace, projectId }, deliveredSplices: listDeliveredSplices(projectId, queue) };
    },
    enabled: isAsked,
    retry: false,
    refetchInterval: repeatAfterFailure,
    staleTime: ({ state }) => (state.data && lacksSplice(state.data, operations) ? 0 : FRESH_MS),
  });
  return { query, isAsked };
}
