import { MutationCache, onlineManager, QueryClient } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryFamily, queryKeys } from '../../core/api/queryKeys.ts';

const remainingWork = { queryKey: queryFamily('remaining-work') };
const refreshDelayMs = 400;
/** What was sent may be a password, and somebody else may sign in next. */
const keepWritesMs = 1000;
/** Asking again changes nothing about these answers. */
const finalStatuses: readonly number[] = [401, 403, 404, 409, 410, 429];

/** The page's one store of server answers, with the rules that every screen inherits. */
export function createQueryCache(): QueryClient {
  // Queries rest while the server is away, not only while there is no network; the session tells.
  onlineManager.setEventListener(() => undefined);
  let pendingRefresh: ReturnType<typeof setTimeout> | undefined;

  const cache = new QueryClient({
    defaultOptions: {
      queries: { staleTime: 30_000, refetchOnWindowFocus: true, retry: canRetry },
      mutations: { networkMode: 'always', retry: false, gcTime: keepWritesMs },
    },
    mutationCache: new MutationCache({ onSuccess: refreshRemainingWork }),
  });

  /** Once for a burst of writes, however long it is. */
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
