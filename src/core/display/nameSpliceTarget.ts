import type { PackageCable } from '../contracts/offlinePackage.ts';
import type { WorkAssignment } from '../contracts/work.ts';
import { nameSplicedCable } from './nameSplicedCable.ts';
import { nameSplicedTube } from './nameSplicedTube.ts';

/**
 * Names the target of a splice: a tube of a cable, or an EVS. The tube isn't a bare number, which would look like a
 * part of the cable's name.
 */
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
