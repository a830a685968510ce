import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { KvzDetail } from '../../core/contracts/kvz.ts';

/** A cabinet as of the last half minute. */
export function useKvz(projectId: string, kvzId: string) {
  return useQuery({
    queryKey: queryKeys.kvz(projectId, kvzId),
    queryFn: async ({ signal }) =>
      KvzDetail.parse(await apiFetch(apiPath`/projects/${projectId}/kvz/${kvzId}`, { signal })),
    refetchInterval: 30_000,
  });
}
