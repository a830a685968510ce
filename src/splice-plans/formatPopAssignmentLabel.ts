import type { PopSpliceAssignment } from '../core/contracts/splicePlans.ts';
import { nameObject } from '../core/display/nameObject.ts';

type Named = Pick<PopSpliceAssignment, 'cable' | 'sourceTube' | 'evs' | 'cassette' | 'position'>;

/** Names a splice of a POP: the bundle of a cable, and the position where it ends. */
export function formatPopAssignmentLabel(assignment: Named, cassetteWord: string): string {
  const { cable, sourceTube, evs, cassette, position } = assignment;
  const source = `${nameObject({ label: cable.cableDesignation })} · HK-Bd ${sourceTube.number}`;
  const place = [
    `EVS ${evs?.number ?? '?'}`,
    `${cassetteWord} ${cassette?.number ?? '?'}`,
    position?.code ?? '?',
  ];
  return `${source} → ${place.join(' / ')}`;
}
