import type { PackageCable } from '../contracts/offlinePackage.ts';
import type { WorkAssignment } from '../contracts/work.ts';
import { cableLabelFromObject } from './cableLabelFromObject.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameSplicedCable } from './nameSplicedCable.ts';
import { nameSplicedTube } from './nameSplicedTube.ts';
import type { SpliceSide } from './nameTube.ts';

/** Describes which tubes a splice connects, for a user at the closure or POP. `cables` are those of the package. */
export function describeSplice(
  assignment: WorkAssignment,
  objectId: string,
  cables: readonly PackageCable[],
): string {
  const { targetTube, evs, cassette, position, fibers } = assignment;
  const nameEnd = (side: SpliceSide) => {
    const cable = cables.find(({ id }) => id === assignment[`${side}CableId`]);
    const isNamed = cleanLabel(assignment[`${side}Cable`], '') !== '';
    return [
      isNamed ? nameSplicedCable(assignment, side, cables) : cableLabelFromObject(cable, objectId, cables),
      nameSplicedTube(assignment, side, cables),
    ].join(' · ');
  };
  const target = targetTube ? nameEnd('target') : `EVS ${evs ?? ''} · ${cassette ?? ''}/${position ?? ''}`;
  return `${nameEnd('source')} → ${target}${fibers ? ` · ${fibers}F` : ''}`;
}
