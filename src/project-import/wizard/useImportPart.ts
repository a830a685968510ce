import { type QueryFunction, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { QueryKey } from '../../core/api/queryKeys.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { type ImportPart, importPartQuery, type ReadPart } from './importPartQuery.ts';

/**
 * What a panel shows of an import beside its session: read anew whenever the panel opens, the import changes, or what is
 * asked for.
 */
export function useImportPart<Data>(session: ImportSession, part: ImportPart, read: ReadPart<Data>) {
  const cache = useQueryClient();
  const { queryKey, queryFn } = importPartQuery(session, part, read);
  return {
    ...useStandingPart(session, queryKey, queryFn),
    /** Takes what came with the answer to a write for the import as that has left it. */
    take(answered: Data, next: ImportSession) {
      cache.setQueryData<unknown>(importPartQuery(next, part, read).queryKey, answered);
    },
  };
}

/** The same for what takes more than one question. The key holds the import's state. */
export function useStandingPart<Data>(
  { sourceMetadata }: ImportSession,
  queryKey: QueryKey,
  queryFn: QueryFunction<Data, QueryKey> | undefined,
) {
  const { data, error, refetch } = useQuery({
    ...{ queryKey, queryFn },
    enabled: sourceMetadata.excelSourceAvailable === true,
    staleTime: Number.POSITIVE_INFINITY,
    // What was changed in another step needn't show in the state.
    refetchOnMount: 'always',
  });
  // It stands until something newer is there, also when that can't be read.
  const [latest, setLatest] = useState<{ readonly data: Data }>();
  if (data !== undefined && data !== latest?.data) setLatest({ data });
  return {
    data: data ?? latest?.data,
    /** The data belongs to the import as it is now. */
    isCurrent: data !== undefined,
    error,
    reload: () => void refetch(),
  };
}
