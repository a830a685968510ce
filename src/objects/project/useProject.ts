import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { Project, ProjectSummary } from '../../core/contracts/projects.ts';

export function useProject(projectId: string) {
  return useQuery({
    queryKey: queryKeys.project(projectId),
    queryFn: async ({ signal }) => Project.parse(await apiFetch(apiPath`/projects/${projectId}`, { signal })),
  });
}

/** How the cabinets of a project stand, as of the last half minute. */
export function useProjectSummary(projectId: string, enabled: boolean) {
  return useQuery({
    queryKey: queryKeys.summary(projectId),
    queryFn: async ({ signal }) =>
      ProjectSummary.parse(await apiFetch(apiPath`/projects/${projectId}/summary`, { signal })),
    enabled,
    refetchInterval: 30_000,
  });
}
