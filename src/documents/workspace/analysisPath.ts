import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';

/** Where the server keeps a recognition run. */
export function analysisPath(projectId: string, runId: string): ApiPath {
  return apiPath`/projects/${projectId}/analyses/${runId}`;
}
