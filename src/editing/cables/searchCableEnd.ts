import { searchChange } from '../../core/api/findWritten.ts';
import type { CableConnection, CableEnd } from '../../core/contracts/cables.ts';
import { cableEndBySide } from './cableEnds.ts';
import { cableQuery } from './cableQueries.ts';

/** Finds what was recorded at one end of a cable, with the drum that travels along. */
export function searchCableEnd(cable: Pick<CableConnection, 'projectId' | 'id'>, side: CableEnd['side']) {
  return searchChange(cableQuery(cable), (now) => ({
    ...cableEndBySide(now, side),
    cableDrumId: now.cableDrumId ?? null,
  }));
}
