import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type TopologyDecisionInput, TopologyItem } from '../../core/contracts/recognition.ts';
import { analysisPath } from '../workspace/analysisPath.ts';

/** An object or connection that an analysis has derived from a document, with the decision about it. */
export function topologyItemQuery(projectId: string, runId: string, itemId: string) {
  const path = joinPaths(analysisPath(projectId, runId), apiPath`/topology/${itemId}`);
  return readQuery(queryKeys.derivedTopology(projectId, path), path, TopologyItem);
}

/**
 * Finds a decision whose answer was lost. The version must be newer, since an earlier decision may have the same
 * comment.
 */
export function searchDecision(
  query: ReturnType<typeof topologyItemQuery>,
  { version, comment }: TopologyDecisionInput,
): PrepareSearch {
  return searchChange(query, (now) => now.version > version && now.decision?.comment === comment.trim());
}
