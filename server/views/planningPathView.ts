import type { CableWithPath } from '../../src/core/contracts/networkPlanning.ts';
import type { CableView } from './cableView.ts';

/** The known path of a cable's fibres. Only the cable's own ends are confirmed, so the path is this cable. */
export function planningPathView(cable: CableView): CableWithPath['planningPath'] {
  const { id, cableDesignation, cableColor, rezizCount } = cable;
  const ends = cable.ends.map(({ endpoint: { label, address } }) => ({ label, address }));
  return {
    state: 'ADJACENT_ONLY',
    upstreamKnown: false,
    segments: [{ id, cableDesignation, cableColor, rezizCount, ends }],
  };
}
