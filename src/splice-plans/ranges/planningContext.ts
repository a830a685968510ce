import { apiPath } from '../../core/api/apiPath.ts';
import type { QueryKey } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import type { PlanCableRole } from '../../core/contracts/enumerations.ts';
import { PlanningContext } from '../../core/contracts/planning.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';

export type ContextCable = PlanningContext['cables'][number];
export type ContextTube = ContextCable['tubes'][number];

export function planningContextQuery(key: QueryKey, projectId: string, planId: string) {
  return readQuery(key, apiPath`/projects/${projectId}/planning/context/${planId}`, PlanningContext);
}

/** Returns the cables that the plan includes: all, or only those with one role at a closure. */
export function listPlanCables({ cables, roles }: PlanningContext, wanted?: PlanCableRole): ContextCable[] {
  return cables.filter(({ id }) =>
    roles.some(({ connectionId, role }) => connectionId === id && (!wanted || role === wanted)),
  );
}

export function namePlanCable(cable: ContextCable): string {
  return nameMentionedCableBesideEnds(cable, []);
}

/** Returns 0 for a cable without tubes, so that every range is invalid. */
export function highestNumber(tubes: readonly Pick<ContextTube, 'number'>[]): number {
  return Math.max(0, ...tubes.map(({ number }) => number));
}
