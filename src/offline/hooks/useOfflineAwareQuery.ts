import { hashKey, type UseQueryOptions, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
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
 * Data that the server answers and the stored packages can tell too: asked for at the server, or derived from what the
 * device holds while the server can't be used. Like the request, the derivation may depend on nothing but the key.
 */
export function useOfflineAwareQuery<Fetched, Derived = Fetched>(
  serverQuery: UseQueryOptions<Fetched>,
  deriveFromDevice: (offline: OfflineData) => Derived | undefined,
  enabled = true,
): OfflineAwareResult<Fetched | Derived> {
  const offline = useOfflineData();
  const query = useQuery({
    refetchInterval: repeatAfterFailure,
    ...serverQuery,
    enabled: enabled && !offline.localOnly,
    retry: false,
    staleTime: 30_000,
  });
  const key = hashKey(serverQuery.queryKey);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key says all that the derivation depends on
  const derived = useMemo(
    () => (offline.localOnly && offline.ready ? deriveFromDevice(offline) : undefined),
    [offline, key],
  );
  if (!offline.localOnly) return query;
  return {
    data: derived,
    isPending: !offline.ready,
    isFetching: false,
    isError: false,
    error: null,
    refetch: query.refetch,
  };
}
