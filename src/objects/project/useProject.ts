import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { Project, ProjectSummary } from '../../core/contracts/projects.ts';

export function useProject(projectId: string) {
  return useQuery(projectQuery(projectId));
}

export function projectQuery(projectId: string) {
  return readQuery(queryKeys.project(projectId), apiPath`/projects/${projectId}`, Project);
}

/** How the cabinets of a project stand, as of the last half minute. */
export function useProjectSummary(projectId: string, enabled: boolean) {
  return useQuery({
    ...readQuery(queryKeys.summary(projectId), apiPath`/projects/${projectId}/summary`, ProjectSummary),
    enabled,
    refetchInterval: 30_000,
  });
}
