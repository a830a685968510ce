import { found, Refusal } from '../Refusal.ts';
import { findDuct, placeIdOf } from '../records/findPlace.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Refuses a duct that doesn't run past the place where the cable ends. */
export function checkDuct(project: ProjectRecord, ductId: string | null | undefined, point: WorkPoint): void {
  if (ductId && !runsPast(project, ductId, placeIdOf(project, point))) {
    throw new Refusal(409, 'DUCT_WRONG_LOCATION');
  }
}

/** Refuses to move a cable's end to a place that its duct doesn't run past. */
export function checkDuctReaches(project: ProjectRecord, ductId: string | null, placeId: string): void {
  if (ductId && !runsPast(project, ductId, placeId)) throw new Refusal(409, 'DUCT_LOCATION_MISSING');
}

function runsPast(project: ProjectRecord, ductId: string, placeId: string): boolean {
  const { bundle } = found(findDuct(project, ductId));
  return bundle.locations.some(({ objectId }) => objectId === placeId);
}
