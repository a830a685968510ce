import { found, Refusal } from '../Refusal.ts';
import { findDuct, placeIdOf } from '../records/findPlace.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Refuses a duct that doesn't run past the end of the cable that is to lie in it. */
export function checkDuct(project: ProjectRecord, ductId: string | null | undefined, point: WorkPoint): void {
  if (ductId && !runsPast(project, ductId, placeIdOf(project, point))) {
    throw new Refusal(409, 'DUCT_WRONG_LOCATION');
  }
}

/** Refuses a place that the duct of a cable's end doesn't run past, when the end is to lie there. */
export function checkDuctReaches(project: ProjectRecord, ductId: string | null, placeId: string): void {
  if (ductId && !runsPast(project, ductId, placeId)) throw new Refusal(409, 'DUCT_LOCATION_MISSING');
}

function runsPast(project: ProjectRecord, ductId: string, placeId: string): boolean {
  const { bundle } = found(findDuct(project, ductId));
  return bundle.locations.some(({ objectId }) => objectId === placeId);
}
