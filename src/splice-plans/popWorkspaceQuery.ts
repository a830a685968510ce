import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import { PopWorkspace } from '../core/contracts/networkPlanning.ts';

export interface PopPlace {
  readonly projectId: string;
  readonly popId: string;
}

export function popWorkspacePath({ projectId, popId }: PopPlace) {
  return apiPath`/projects/${projectId}/planning-workspace/POP/${popId}`;
}

export function popWorkspaceQuery(place: PopPlace) {
  const { projectId, popId } = place;
  return {
    ...readQuery(
      queryKeys.reziz('planning-workspace', projectId, popId),
      popWorkspacePath(place),
      PopWorkspace,
    ),
    refetchOnWindowFocus: false,
  };
}
