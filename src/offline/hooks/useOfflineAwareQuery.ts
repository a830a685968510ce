import { hashKey, type UseQueryOptions, useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import { useLastError } from './useLastError.ts';
import { type OfflineData, useOfflineData } from './useOfflineData.ts';

export interface OfflineAwareResult<Data> {
  readonly data: Data | undefined;
  readonly isPending: boolean;
  readonly isFetching: boolean;
  readonly isError: boolean;
  readonly error: Error | null;
  readonly refetch: () => Promise<unknown>;
}

/**
 * A server query with an offline fallback: while the server can't be used, the data is derived from the stored
 * packages. Like the request, the derivation may only depend on the query key.
 */
export function useOfflineAwareQuery<Fetched, Derived = Fetched>(
  serverQuery: UseQueryOptions<Fetched>,
  deriveFromDevice: (offline: OfflineData) => Derived | undefined,
  enabled = true,
): OfflineAwareResult<Fetched | Derived> {
  const offline = useOfflineData();
  const { localOnly, ready, packages } = offline;
  const query = useQuery({
    refetchInterval: repeatAfterFailure,
    ...serverQuery,
    enabled: enabled && !localOnly,
    retry: false,
    staleTime: 30_000,
  });
  const error = useLastError(serverQuery.queryKey, query, localOnly);
  const key = hashKey(serverQuery.queryKey);
  // After offline use, the device's data stays until the server's answer replaces it.
  const [shownKey, setShownKey] = useState<string>();
  if (localOnly && shownKey !== key) setShownKey(key);
  const isOwed = query.data === undefined && (error ? isTransientError(error) : shownKey === key);
  const standsIn = ready && (localOnly || (enabled && isOwed && packages.length > 0));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the derivation depends on nothing but the query key
  const derived = useMemo(() => (standsIn ? deriveFromDevice(offline) : undefined), [standsIn, offline, key]);
  if (!localOnly && derived === undefined) return query;
  return {
    data: derived,
    isPending: !ready,
    isFetching: !localOnly && query.isFetching,
    isError: !localOnly && error !== null,
    error: localOnly ? null : error,
    refetch: query.refetch,
  };
}
