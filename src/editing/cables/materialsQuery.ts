import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MaterialsSummary } from '../../core/contracts/materials.ts';

/** The company's stock. With a project id, the answer marks what this project uses. */
export function materialsQuery(projectId?: string) {
  const path = projectId ? apiPath`/materials/summary?projectId=${projectId}` : apiPath`/materials/summary`;
  return readQuery(queryKeys.materials(projectId), path, MaterialsSummary, {
    lists: ['drums', 'drums.usages', 'byRezizCount', 'cassettes.usageByProject', 'cassettes.receipts'],
  });
}
