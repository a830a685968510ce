import type { ShownQuery } from './QueryState.tsx';

/** Those of several queries that have failed, as one: told once, and tried again together. */
export function joinFailures(queries: readonly ShownQuery[]): ShownQuery | undefined {
  const failed = queries.filter(({ error }) => error !== null);
  return failed[0] && { ...failed[0], refetch: () => Promise.all(failed.map(({ refetch }) => refetch())) };
}
