import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { AnalysisJob } from '../../core/contracts/recognition.ts';

/** Path of an analysis on the server. */
export function analysisPath(projectId: string, runId: string): ApiPath {
  return apiPath`/projects/${projectId}/analyses/${runId}`;
}

/** The progress and outcome of an analysis. */
export function analysisQuery(projectId: string, runId: string) {
  const path = analysisPath(projectId, runId);
  return readQuery(queryKeys.analysis(projectId, path), path, AnalysisJob);
}
