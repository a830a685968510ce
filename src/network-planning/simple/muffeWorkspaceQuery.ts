import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';

export function muffeWorkspaceQuery(projectId: string, muffeId: string) {
  return {
    ...readQuery(
      queryKeys.reziz('planning-workspace', projectId, muffeId),
      apiPath`/projects/${projectId}/planning-workspace/MUFFE/${muffeId}`,
      MuffeWorkspace,
    ),
    refetchOnWindowFocus: false,
  };
}
