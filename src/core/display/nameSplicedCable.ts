import type { PackageCable } from '../contracts/offlinePackage.ts';
import type { WorkAssignment } from '../contracts/work.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameCable } from './nameCable.ts';
import { nameMentionedCableBesideEnds } from './nameMentionedCable.ts';
import type { SpliceSide } from './nameTube.ts';

/** Returns the display name of one of the cables of a splice. `cables` are those of the package. */
export function nameSplicedCable(
  assignment: WorkAssignment,
  side: SpliceSide,
  cables: readonly PackageCable[],
): string {
  const cable = cables.find(({ id }) => id === assignment[`${side}CableId`]);
  const text = assignment[`${side}Cable`];
  return cable
    ? nameCable({ ...cable, label: cleanLabel(text, cable.label ?? '') }, cables)
    : nameMentionedCableBesideEnds({ id: assignment[`${side}CableId`], label: text }, cables);
}
