import { ErrorState } from './ErrorState.tsx';
import { LoadingState } from './LoadingState.tsx';

/** One that tries again by itself. */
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
 * What there is to say of a query beside its data: that it still loads, or that it failed, with the way to try again. It
 * stands in place of data that never came, and after data whose refresh failed.
 */
export function QueryState({ query }: { readonly query: RepeatingQuery }) {
  const { data, error, refetch } = query;
  // Only a failure asks whether it is being fetched: whoever reads that is drawn anew at every turn of a poll.
  if (error && refetch) {
    return <ErrorState error={error} isRetrying={query.isFetching} onRetry={() => void refetch()} />;
  }
  if (error) return <ErrorState error={error} />;
  return data === undefined ? <LoadingState /> : null;
}
