import { ErrorState } from './ErrorState.tsx';
import { LoadingState } from './LoadingState.tsx';

/** A query that needs no `refetch` if it retries by itself. */
export interface RepeatingQuery {
  readonly data: unknown;
  readonly error: unknown;
  readonly isFetching: boolean;
  readonly refetch?: () => Promise<unknown>;
}

export interface ShownQuery extends RepeatingQuery {
  readonly refetch: () => Promise<unknown>;
}

/**
 * Shows that a query is loading, or that it has failed, with a button to retry. Place it where the data would be,
 * or after older data, where it reports a failed refresh.
 */
export function QueryState({ query }: { readonly query: RepeatingQuery }) {
  const { data, error, refetch } = query;
  // Reads `isFetching` only after a failure, since reading it makes the component rerender at every poll.
  if (error && refetch) {
    return <ErrorState error={error} isRetrying={query.isFetching} onRetry={() => void refetch()} />;
  }
  if (error) return <ErrorState error={error} />;
  return data === undefined ? <LoadingState /> : null;
}
