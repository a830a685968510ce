import type { PendingCorrectionRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Whether the object still has the values that the user saw when correcting them. */
export function isCorrectionFresh(
  project: ProjectRecord,
  { kind, objectId, before }: PendingCorrectionRecord,
): boolean {
  const object = (kind === 'Evs' ? project.evs : project.muffen).get(objectId);
  const values = new Map<string, unknown>(Object.entries(object ?? {}));
  return Object.entries(before).every(([field, value]) => values.get(field) === value);
}
