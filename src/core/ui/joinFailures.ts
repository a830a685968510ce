import type { ShownQuery } from './QueryState.tsx';

/**
 * Combines all failed queries into one, so that they show a single error and are retried together. Undefined if
 * none has failed.
 */
export function joinFailures(queries: readonly ShownQuery[]): ShownQuery | undefined {
  const failed = queries.filter(({ error }) => error !== null);
  return failed[0] && { ...failed[0], refetch: () => Promise.all(failed.map(({ refetch }) => refetch())) };
}
