import { found } from '../Refusal.ts';
import { findCable } from '../records/findCable.ts';
import { nameCable } from '../records/nameCable.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';

/** Describes a spliced tube. Its cable may have been removed from the network since. */
export function describeTube(project: ProjectRecord, tubeId: string) {
  const { cableId, number } = found(project.tubes.get(tubeId));
  const cable = found(findCable(project, cableId));
  return { cableName: nameCable(cable), ...reachedPoints(cable), number };
}
