import type { PackageCable } from '../contracts/offlinePackage.ts';
import type { WorkAssignment } from '../contracts/work.ts';
import { cableLabelFromObject } from './cableLabelFromObject.ts';
import { cleanLabel } from './cleanLabel.ts';

/** Tells somebody at the closure or POP which tube is spliced onto which, by the cables of the package. */
export function describeSplice(
  assignment: WorkAssignment,
  objectId: string,
  cables: readonly PackageCable[],
): string {
  const { sourceTube, targetTube, evs, cassette, position, fibers } = assignment;
  const nameCable = (label: string | null | undefined, id: string | null | undefined) =>
    cleanLabel(
      label,
      cableLabelFromObject(
        cables.find((cable) => cable.id === id),
        objectId,
      ),
    );
  const source = `${nameCable(assignment.sourceCable, assignment.sourceCableId)} · HK-Bd ${sourceTube ?? ''}`;
  const target = targetTube
    ? `${nameCable(assignment.targetCable, assignment.targetCableId)} · Bd ${targetTube}`
    : `EVS ${evs ?? ''} · ${cassette ?? ''}/${position ?? ''}`;
  return `${source} → ${target}${fibers ? ` · ${fibers}F` : ''}`;
}
