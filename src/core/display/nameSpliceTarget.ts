import type { PackageCable } from '../contracts/offlinePackage.ts';
import type { WorkAssignment } from '../contracts/work.ts';
import { nameSplicedCable } from './nameSplicedCable.ts';
import { nameSplicedTube } from './nameSplicedTube.ts';

/** Where a splice leads: into a tube of a cable, or to an EVS. A bare number after a cable's name would pass for part of it. */
export function nameSpliceTarget(
  assignment: WorkAssignment,
  cables: readonly PackageCable[],
  between = ' · ',
): string {
  const { targetCable, targetCableId, targetTube, evs } = assignment;
  if (!targetCable && !targetCableId && !targetTube) return `EVS ${evs ?? ''}`.trim();
  const cable = nameSplicedCable(assignment, 'target', cables);
  return targetTube ? `${cable}${between}${nameSplicedTube(assignment, 'target', cables)}` : cable;
}
