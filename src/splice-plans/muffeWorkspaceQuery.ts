import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import { MuffeWorkspace } from '../core/contracts/networkPlanning.ts';

export function muffeWorkspacePath(projectId: string, muffeId: string) {
  return apiPath`/projects/${projectId}/planning-workspace/MUFFE/${muffeId}`;
}

export function muffeWorkspaceQuery(projectId: string, muffeId: string) {
  return {
    ...readQuery(
      queryKeys.reziz('planning-workspace', projectId, muffeId),
      muffeWorkspacePath(projectId, muffeId),
      MuffeWorkspace,
    ),
    refetchOnWindowFocus: false,
  };
}
