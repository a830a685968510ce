import { apiPath, withQuery } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readCompleteQuery } from '../core/api/readQuery.ts';
import { PlanningCable } from '../core/contracts/networkPlanning.ts';

/** Fetches the cables of the project, or only those of one cabinet. */
export function planningCablesQuery(projectId: string, kvzId?: string) {
  return readCompleteQuery(
    queryKeys.reziz('planning-list', projectId, 'cables', kvzId ?? ''),
    withQuery(apiPath`/projects/${projectId}/cables`, { kvzId }),
    PlanningCable,
  );
}
