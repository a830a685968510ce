import { type QueryFunction, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { z } from 'zod';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { type QueryKey, queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { importPath } from './importPath.ts';

/** What a panel shows of an import beside its session: read anew whenever the import changes, or what is asked for. */
export function useImportPart<Contract extends z.ZodType>(
  session: ImportSession,
  below: ApiPath,
  contract: Contract,
) {
  type Data = z.output<Contract>;
  const cache = useQueryClient();
  const path = importPath(session.sessionId, below);
  const { queryKey, queryFn } = readQuery(queryKeys.importPart(path, session.version), path, contract);
  return {
    ...useStandingPart<Data>(session, queryKey, queryFn),
    /** Takes what came with the answer to a write for the version that it brought. */
    take: (answered: Data, atVersion: number) =>
      void cache.setQueryData<unknown>(queryKeys.importPart(path, atVersion), answered),
  };
}

/** The same for what takes more than one question. The key holds the import's version. */
export function useStandingPart<Data>(
  { sourceMetadata }: ImportSession,
  queryKey: QueryKey,
  queryFn: QueryFunction<Data, QueryKey> | undefined,
) {
  const { data, error, refetch } = useQuery({
    ...{ queryKey, queryFn },
    enabled: sourceMetadata.excelSourceAvailable === true,
    // An import changes with its version only.
    staleTime: Number.POSITIVE_INFINITY,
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
