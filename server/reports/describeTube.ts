import { found } from '../Refusal.ts';
import { findCable } from '../records/findCable.ts';
import { nameCable } from '../records/nameCable.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';

/** A tube that was spliced, though its cable may have left the network since. */
export function describeTube(project: ProjectRecord, tubeId: string) {
  const { cableId, number } = found(project.tubes.get(tubeId));
  const cable = found(findCable(project, cableId));
  return { cableName: nameCable(cable), ...reachedPoints(cable), number };
}
