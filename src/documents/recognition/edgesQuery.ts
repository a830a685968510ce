import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ProposedEdgePage } from '../../core/contracts/recognition.ts';
import { analysisPath } from '../workspace/analysisPath.ts';

/** A page of the connections that an analysis proposes. */
export function edgesQuery(projectId: string, runId: string, page: number) {
  const path = withQuery(joinPaths(analysisPath(projectId, runId), apiPath`/edges`), { page });
  return readQuery(queryKeys.analysis(projectId, path), path, ProposedEdgePage);
}
