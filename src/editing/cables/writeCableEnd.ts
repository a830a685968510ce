import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { readNow, searchChange } from '../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { CableConnection, CableEnd, CableEndInput } from '../../core/contracts/cables.ts';
import { cableEndBySide } from './cableEnds.ts';
import { cablePath } from './cablePath.ts';
import { cableQuery } from './cableQueries.ts';

/**
 * Returns the write that changes what is recorded at one end of a cable, and possibly the cable's drum. The write isn't
 * sent if the office has moved the end to another object, since the server may not notice that: the end can keep its
 * version.
 */
export function writeCableEnd(
  cable: Pick<CableConnection, 'projectId' | 'id'>,
  { side, endpoint }: Pick<CableEnd, 'side' | 'endpoint'>,
  input: CableEndInput,
): ServerWrite {
  const path = joinPaths(cablePath(cable), apiPath`/ends/${side}`);
  const query = cableQuery(cable);
  const search = searchChange(query, (now) => ({
    ...cableEndBySide(now, side),
    cableDrumId: now.cableDrumId ?? null,
  }));
  return serverWrite<CableEndInput>('PATCH', path, input, search, {
    async checkBefore(cache) {
      const now = await readNow(cache, query);
      if (cableEndBySide(now, side)?.endpoint.id !== endpoint.id) throw new ApiError(409, 'STALE_WRITE');
    },
  });
}
