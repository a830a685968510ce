import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** A plan knows only the tubes of its own cables. */
export function holdsTube({ tubes }: ProjectRecord, { cables }: PlanRecord, tubeId: string): boolean {
  const cableId = tubes.get(tubeId)?.cableId;
  return cables.some((planned) => planned.cableId === cableId);
}
