import type { WorkAssignment } from '../../src/core/contracts/work.ts';
import { nameTube, type SpliceSide } from '../../src/core/display/nameTube.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';

/** The name of one of the two tubes of a splice. */
export function nameSplicedTube(project: ProjectRecord, splice: WorkAssignment, side: SpliceSide): string {
  const cable = project.cables.get(splice[`${side}CableId`] ?? '');
  return nameTube(splice[`${side}Tube`] ?? '?', cable && reachedPoints(cable), side);
}
