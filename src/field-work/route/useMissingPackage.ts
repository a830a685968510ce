import { useQuery } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import type { FieldRoute } from '../workspace/ObjectPages.tsx';
import { isInPackage } from './isInPackage.ts';

const PAUSE_MS = 15_000;

/**
 * Fetches what a URL asks for and the device lacks. Retries automatically after a transient error, and only at the
 * user's request after any other error. A page that stays open for its unsaved input (`isKept`) has no button for that,
 * so it always retries automatically: the office may have restored the project.
 */
export function useMissingPackage(route: FieldRoute, isMissing: boolean, isKept: boolean) {
  const layer = useOfflineLayer();
  const { projectId, objectId, cableId, assignmentId } = route;
  const query = useQuery({
    queryKey: queryKeys.missingPackage(projectId, objectId, cableId, assignmentId),
    queryFn: async () => {
      const wait = layer.getRateLimitUntil() - Date.now();
      if (wait > 0) throw new ApiError(429, 'RATE_LIMITED', wait);
      await apiFetch(apiPath`/projects/${projectId}`);
      const fetched = await layer.refreshPackage(projectId, objectId === undefined ? undefined : [objectId]);
      return isInPackage(fetched, route);
    },
    enabled: isMissing,
    staleTime: PAUSE_MS,
    refetchInterval: ({ state }) =>
      state.error !== null && (isKept || isTransientError(state.error)) && pauseOf(layer),
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
    retry: false,
    gcTime: 0,
  });
  return {
    isFetching: query.isFetching,
    hasFetched: query.isSuccess,
    /** Whether an answer has just contained what the URL asks for. False again if the device never shows it. */
    hasFound: query.isSuccess && query.data && !query.isStale,
    error: query.error,
    retry: () => void query.refetch(),
  };
}

/** A longer delay requested by the server overrides the default. */
function pauseOf(layer: OfflineLayer): number {
  return Math.max(PAUSE_MS, layer.getRateLimitUntil() - Date.now());
}
