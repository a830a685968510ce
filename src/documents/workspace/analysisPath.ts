import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { AnalysisJob } from '../../core/contracts/recognition.ts';

/** Where the server keeps a recognition run. */
export function analysisPath(projectId: string, runId: string): ApiPath {
  return apiPath`/projects/${projectId}/analyses/${runId}`;
}

/** How the run goes, or went. */
export function analysisQuery(projectId: string, runId: string) {
  const path = analysisPath(projectId, runId);
  return readQuery(queryKeys.analysis(projectId, path), path, AnalysisJob);
}
