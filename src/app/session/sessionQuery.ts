import { queryOptions } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { AuthSession } from '../../core/contracts/accounts.ts';
import type { SessionKeeper } from './createSessionKeeper.ts';

/** The question who is signed in, asked at the start and then again and again. */
export function sessionQuery(keeper: SessionKeeper) {
  return queryOptions<AuthSession | null>({
    queryKey: queryKeys.session(),
    queryFn: keeper.check,
    // A query without data would forget how its last attempt ended as soon as it begins the next one.
    initialData: null,
    initialDataUpdatedAt: 0,
    networkMode: 'always',
    retry: false,
    // The start has just asked, and a server that wants a pause gets it.
    refetchOnMount: false,
    refetchInterval: ({ state }) => (isRateLimit(state.error) ? false : keeper.getPauseMs()),
  });
}

export function isRateLimit(error: unknown): error is ApiError {
  return error instanceof ApiError && error.status === 429;
}
