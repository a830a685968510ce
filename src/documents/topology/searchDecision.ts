import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type TopologyDecisionInput, TopologyItem } from '../../core/contracts/recognition.ts';
import { analysisPath } from '../workspace/analysisPath.ts';

/** What a run derives from a document, and what was decided about it. */
export function topologyItemQuery(projectId: string, runId: string, itemId: string) {
  const path = joinPaths(analysisPath(projectId, runId), apiPath`/topology/${itemId}`);
  return readQuery(queryKeys.derivedTopology(projectId, path), path, TopologyItem);
}

/** The same words can stand there from before: only a newer version holds the decision. */
export function searchDecision(
  query: ReturnType<typeof topologyItemQuery>,
  { version, comment }: TopologyDecisionInput,
): PrepareSearch {
  return searchChange(query, (now) => now.version > version && now.decision?.comment === comment.trim());
}
