import { ApiError } from '../../core/api/ApiError.ts';
import { type PrepareSearch, readNow, searchChange } from '../../core/api/findWritten.ts';
import type { CableConnection, CableEnd } from '../../core/contracts/cables.ts';
import { cableEndBySide } from './cableEnds.ts';
import { cableQuery } from './cableQueries.ts';

/**
 * Finds out whether a lost write to one end of a cable, and possibly to the cable's drum, was stored. Before the write
 * is sent, refuses it if the office has moved the end to another object. The server may not notice that the marker was
 * read elsewhere, since the end can keep its version.
 */
export function searchCableEnd(
  cable: Pick<CableConnection, 'projectId' | 'id'>,
  { side, endpoint }: Pick<CableEnd, 'side' | 'endpoint'>,
): PrepareSearch {
  const search = searchChange(cableQuery(cable), (now) => ({
    ...cableEndBySide(now, side),
    cableDrumId: now.cableDrumId ?? null,
  }));
  return async (cache, write) => {
    const now = await readNow(cache, cableQuery(cable));
    if (cableEndBySide(now, side)?.endpoint.id !== endpoint.id) throw new ApiError(409, 'STALE_WRITE');
    return search(cache, write);
  };
}
