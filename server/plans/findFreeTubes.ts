import { findCable } from '../records/findCable.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** The tubes of the plan's cables that are neither spliced nor in reserve. */
export function findFreeTubes(project: ProjectRecord, plan: PlanRecord): string[] {
  const taken = new Set([
    ...plan.assignments.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]),
    ...plan.reserves.map(({ tubeId }) => tubeId),
  ]);
  return plan.cables
    .flatMap(({ cableId }) => findCable(project, cableId)?.tubeIds ?? [])
    .filter((tubeId) => !taken.has(tubeId));
}
