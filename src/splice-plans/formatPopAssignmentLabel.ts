import type { PopSpliceAssignment } from '../core/contracts/splicePlans.ts';
import type { KnownCable } from '../core/display/cableTwins.ts';
import { nameMentionedCableBesideEnds } from '../core/display/nameMentionedCable.ts';
import { nameTube } from '../core/display/nameTube.ts';

type Named = Pick<PopSpliceAssignment, 'cable' | 'sourceTube' | 'evs' | 'cassette' | 'position'>;

/** Names a splice at a POP by its cable and tube, and by the EVS position where it ends. */
export function formatPopAssignmentLabel(
  { cable, sourceTube, evs, cassette, position }: Named,
  cassetteWord: string,
  cables: readonly KnownCable[],
): string {
  const source = `${nameMentionedCableBesideEnds(cable, cables)} · ${nameTube(sourceTube.number, undefined, 'source')}`;
  const place = [
    `EVS ${evs?.number ?? '?'}`,
    `${cassetteWord} ${cassette?.number ?? '?'}`,
    position?.code ?? '?',
  ];
  return `${source} → ${place.join(' / ')}`;
}
