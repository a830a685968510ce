import { hashKey, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';

interface Fetched {
  readonly data: unknown;
  readonly error: Error | null;
}

/** The last error of each query. A query without data resets its own error as soon as it is refetched. */
const lastErrors = new WeakMap<object, Error>();

/**
 * Returns the query's error. While a query without data is refetched, returns the error of its previous attempt,
 * unless `isCleared` is set.
 */
export function useLastError(queryKey: QueryKey, { data, error }: Fetched, isCleared = false): Error | null {
  const query = useQueryClient().getQueryCache().get(hashKey(queryKey));
  useEffect(() => {
    if (!query) return;
    if (isCleared) lastErrors.delete(query);
    else if (error) lastErrors.set(query, error);
  }, [query, error, isCleared]);
  if (error || data !== undefined || !query) return error;
  return lastErrors.get(query) ?? null;
}
