import { searchChange } from '../../core/api/findWritten.ts';
import type { CableConnection, CableEnd } from '../../core/contracts/cables.ts';
import { cableEndBySide } from './cableEnds.ts';
import { cableQuery } from './cableQueries.ts';

/** Finds out whether a lost write to one end of a cable, and possibly to the cable's drum, was stored. */
export function searchCableEnd(cable: Pick<CableConnection, 'projectId' | 'id'>, side: CableEnd['side']) {
  return searchChange(cableQuery(cable), (now) => ({
    ...cableEndBySide(now, side),
    cableDrumId: now.cableDrumId ?? null,
  }));
}
