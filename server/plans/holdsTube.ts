import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Whether the tube belongs to one of the plan's cables. */
export function holdsTube({ tubes }: ProjectRecord, { cables }: PlanRecord, tubeId: string): boolean {
  const cableId = tubes.get(tubeId)?.cableId;
  return cables.some((planned) => planned.cableId === cableId);
}
