import { found, Refusal } from '../Refusal.ts';
import { findDuct, placeIdOf } from '../records/findPlace.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Refuses a duct that doesn't run past the end of the cable that is to lie in it. */
export function checkDuct(project: ProjectRecord, ductId: string | null | undefined, point: WorkPoint): void {
  if (!ductId) return;
  const { bundle } = found(findDuct(project, ductId));
  const placeId = placeIdOf(project, point);
  if (!bundle.locations.some((location) => location.objectId === placeId)) {
    throw new Refusal(409, 'DUCT_WRONG_LOCATION');
  }
}
