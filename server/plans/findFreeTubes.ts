import { findCable } from '../records/findCable.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { listTaken } from './listTaken.ts';

/** The tubes of the plan's cables that are neither spliced nor reserved. */
export function findFreeTubes(project: ProjectRecord, plan: PlanRecord): string[] {
  const taken = new Set([...listTaken(plan), ...plan.reserves.map(({ tubeId }) => tubeId)]);
  return plan.cables
    .flatMap(({ cableId }) => findCable(project, cableId)?.tubeIds ?? [])
    .filter((tubeId) => !taken.has(tubeId));
}
