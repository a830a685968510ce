import type { CableWithPath } from '../../src/core/contracts/networkPlanning.ts';
import type { CableView } from './cableView.ts';

/** Where a cable's fibres come from. Nothing beyond its own two ends is confirmed, so it stands alone. */
export function planningPathView(cable: CableView): CableWithPath['planningPath'] {
  const { id, cableDesignation, cableColor, rezizCount } = cable;
  const ends = cable.ends.map(({ endpoint: { label, address } }) => ({ label, address }));
  return {
    state: 'ADJACENT_ONLY',
    upstreamKnown: false,
    segments: [{ id, cableDesignation, cableColor, rezizCount, ends }],
  };
}
