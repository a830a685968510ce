import type { PackageCable } from '../contracts/offlinePackage.ts';
import type { WorkAssignment } from '../contracts/work.ts';
import { nameTube, type SpliceSide } from './nameTube.ts';
import { toNumber } from './toNumber.ts';

/** Returns the display name of one of the tubes of a splice. `cables` are those of the package. */
export function nameSplicedTube(
  assignment: WorkAssignment,
  side: SpliceSide,
  cables: readonly PackageCable[],
): string {
  const cable = cables.find(({ id }) => id === assignment[`${side}CableId`]);
  return nameTube(toNumber(assignment[`${side}Tube`]), cable, side);
}
