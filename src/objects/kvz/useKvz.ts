import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { KvzDetail } from '../../core/contracts/kvz.ts';

/** A cabinet as of the last half minute. */
export function useKvz(projectId: string, kvzId: string) {
  return useQuery({
    ...readQuery(queryKeys.kvz(projectId, kvzId), apiPath`/projects/${projectId}/kvz/${kvzId}`, KvzDetail),
    refetchInterval: 30_000,
  });
}
