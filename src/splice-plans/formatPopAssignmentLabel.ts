import type { PopSpliceAssignment } from '../core/contracts/splicePlans.ts';
import { nameObject } from '../core/display/nameObject.ts';
import { type CableReach, nameTube } from '../core/display/nameTube.ts';

type Named = Pick<PopSpliceAssignment, 'cable' | 'sourceTube' | 'evs' | 'cassette' | 'position'>;

/** Names a splice of a POP: the bundle of a cable, and the position where it ends. */
export function formatPopAssignmentLabel(
  assignment: Named,
  cassetteWord: string,
  reach: CableReach = assignment.cable,
): string {
  const { cable, sourceTube, evs, cassette, position } = assignment;
  const source = `${nameObject({ label: cable.cableDesignation })} · ${nameTube(sourceTube.number, reach, 'source')}`;
  const place = [
    `EVS ${evs?.number ?? '?'}`,
    `${cassetteWord} ${cassette?.number ?? '?'}`,
    position?.code ?? '?',
  ];
  return `${source} → ${place.join(' / ')}`;
}
