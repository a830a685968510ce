import { useQuery, useQueryClient } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import type { AuthSession } from '../../core/contracts/accounts.ts';
import { WorkPackage } from '../../core/contracts/offlinePackage.ts';

/** What is left to do in a project, as the server knows it. Every list of the project reads the same entry. */
export function useRemainingWorkQuery(projectId: string) {
  const userId = useQueryClient().getQueryData<AuthSession | null>(queryKeys.session())?.user.id;
  return useQuery({
    queryKey: queryKeys.remainingWork(projectId, userId),
    queryFn: async ({ signal }) =>
      WorkPackage.parse(await apiFetch(apiPath`/projects/${projectId}/work/remaining`, { signal })),
    staleTime: 15_000,
    refetchInterval: 30_000,
  });
}
