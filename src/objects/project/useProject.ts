import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { Project, ProjectSummary } from '../../core/contracts/projects.ts';
import { isRefusal } from '../../editing/useShownRecord.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';

const PAUSE_MS = 30_000;

/**
 * A project, polled. When the server refuses access to it, also refreshes the device's copy, so that the copy is
 * marked as revoked or deleted.
 */
export function useProject(projectId: string, enabled = true) {
  const layer = useOfflineLayer();
  const query = useQuery({
    ...projectQuery(projectId),
    enabled,
    refetchInterval: ({ state }) => !isRefusal(state.error) && PAUSE_MS,
  });
  const isRefused = isRefusal(query.error);
  useEffect(() => {
    if (isRefused) layer.renewInBackground(projectId, [projectId]);
  }, [layer, projectId, isRefused]);
  return query;
}

export function projectQuery(projectId: string) {
  return readQuery(queryKeys.project(projectId), apiPath`/projects/${projectId}`, Project);
}

/** The numbers for `KvzSummary`. */
export function useProjectSummary(projectId: string, enabled: boolean) {
  return useQuery({
    ...readQuery(queryKeys.summary(projectId), apiPath`/projects/${projectId}/summary`, ProjectSummary),
    enabled,
    refetchInterval: PAUSE_MS,
  });
}
