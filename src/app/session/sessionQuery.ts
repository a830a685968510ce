import { type QueryState, queryOptions } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { AuthSession } from '../../core/contracts/accounts.ts';
import type { SessionKeeper } from './createSessionKeeper.ts';

/** Query for the signed-in user. It runs at the start and then at regular intervals. */
export function sessionQuery(keeper: SessionKeeper) {
  return queryOptions<AuthSession | null>({
    queryKey: queryKeys.session(),
    queryFn: keeper.check,
    // A query without data resets its error when it refetches, which would lose the result of the last check.
    initialData: null,
    initialDataUpdatedAt: 0,
    networkMode: 'always',
    retry: false,
    // `startSession` has just run the query, and during a rate limit no request may be sent.
    refetchOnMount: false,
    // If the user has just set back a clock that was ahead, the last answer would count as fresh.
    refetchOnWindowFocus: ({ state }) =>
      !isWaitRequested(state) && (Date.now() < state.dataUpdatedAt ? 'always' : true),
    refetchInterval: ({ state }) => (isRateLimit(state.error) ? false : keeper.getPauseMs()),
  });
}

/**
 * Whether the delay that the server has requested with its last refusal isn't over yet. The timer for the next check
 * stops while the device sleeps, so after the delay the session must be checked when the user returns.
 */
function isWaitRequested({ error, errorUpdatedAt }: QueryState<AuthSession | null>): boolean {
  return isRateLimit(error) && Date.now() < errorUpdatedAt + (error.retryAfterMs ?? 0);
}

export function isRateLimit(error: unknown): error is ApiError {
  return error instanceof ApiError && error.status === 429;
}
