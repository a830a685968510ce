import { apiPath, withQuery } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { longList, readCompleteQuery } from '../core/api/readQuery.ts';
import { PlanningCable } from '../core/contracts/networkPlanning.ts';

/** Fetches the cables of the project, or only those of one cabinet or closure. */
export function planningCablesQuery(projectId: string, kvzId?: string, muffeId?: string) {
  const objectId = kvzId ?? muffeId;
  const query = readCompleteQuery(
    queryKeys.reziz('planning-list', projectId, 'cables', objectId ?? ''),
    withQuery(apiPath`/projects/${projectId}/cables`, { kvzId, muffeId }),
    PlanningCable,
  );
  return { ...query, ...(objectId === undefined && longList) };
}
