import { type QueryFunction, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { QueryKey } from '../../core/api/queryKeys.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { type ImportPart, importPartQuery, type ReadPart } from './importPartQuery.ts';

/**
 * Reads data of an import that its session doesn't contain. Fetched again whenever the panel opens or the import
 * changes.
 */
export function useImportPart<Data>(session: ImportSession, part: ImportPart, read: ReadPart<Data>) {
  const cache = useQueryClient();
  const { queryKey, queryFn } = importPartQuery(session, part, read);
  return {
    ...useStandingPart(session, queryKey, queryFn),
    /** Caches data that came with the answer to a write, for the import as it is after that write. */
    take(answered: Data, next: ImportSession) {
      cache.setQueryData<unknown>(importPartQuery(next, part, read).queryKey, answered);
    },
  };
}

/** Like `useImportPart`, for data that takes several requests. `queryKey` must contain the import's state. */
export function useStandingPart<Data>(
  { sourceMetadata }: ImportSession,
  queryKey: QueryKey,
  queryFn: QueryFunction<Data, QueryKey> | undefined,
) {
  const { data, error, refetch } = useQuery({
    queryKey,
    queryFn,
    enabled: sourceMetadata.excelSourceAvailable === true,
    staleTime: Number.POSITIVE_INFINITY,
    // Changes made in another step don't always show in the import's state.
    refetchOnMount: 'always',
  });
  // The last data stays until newer data arrives, even if reading that fails.
  const [latest, setLatest] = useState<{ readonly data: Data }>();
  if (data !== undefined && data !== latest?.data) setLatest({ data });
  return {
    data: data ?? latest?.data,
    /** Whether the data belongs to the import's current state. */
    isCurrent: data !== undefined,
    error,
    reload: () => void refetch(),
  };
}
