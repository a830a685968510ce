import { MutationCache, onlineManager, QueryClient } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryFamily, queryKeys } from '../../core/api/queryKeys.ts';

const remainingWork = { queryKey: queryFamily('remaining-work') };
const refreshDelayMs = 400;
/** Writes are removed soon, since they may contain a password and another user may sign in next. */
const keepWritesMs = 1000;
/** Retries don't change these answers. */
const finalStatuses: readonly number[] = [401, 403, 404, 409, 410, 429];

/** Creates the page's cache of server answers, with the defaults for all queries and writes. */
export function createQueryCache(): QueryClient {
  // Replaces the default listener: `useSession` sets the state, so that queries also pause while only the server is
  // unreachable.
  onlineManager.setEventListener(() => undefined);
  let pendingRefresh: ReturnType<typeof setTimeout> | undefined;

  const cache = new QueryClient({
    defaultOptions: {
      queries: { staleTime: 30_000, refetchOnWindowFocus: true, retry: canRetry },
      mutations: { networkMode: 'always', retry: false, gcTime: keepWritesMs },
    },
    mutationCache: new MutationCache({ onSuccess: refreshRemainingWork }),
  });

  /** Debounced, so that a series of writes causes a single refetch. */
  function refreshRemainingWork(): void {
    if (!isSignedIn()) return;
    void cache.invalidateQueries({ ...remainingWork, refetchType: 'none' });
    clearTimeout(pendingRefresh);
    pendingRefresh = setTimeout(() => {
      if (isSignedIn()) void cache.refetchQueries({ ...remainingWork, type: 'active' });
    }, refreshDelayMs);
  }

  function isSignedIn(): boolean {
    return Boolean(cache.getQueryData(queryKeys.session()));
  }

  return cache;
}

function canRetry(failures: number, error: Error): boolean {
  const isFinal = error instanceof ApiError && finalStatuses.includes(error.status);
  return failures < 1 && !isFinal;
}
