import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { CableConnectionWithDrum, CableDrumInput, CableEnd } from '../../core/contracts/cables.ts';
import { cableEndBySide, markerNumber } from '../../editing/cables/cableEnds.ts';
import { type CableLengthSave, listEndChanges } from '../../editing/cables/cableLengthEntry.ts';
import { cablePath } from '../../editing/cables/cablePath.ts';
import { cableQuery } from '../../editing/cables/cableQueries.ts';
import { writeCableEnd } from '../../editing/cables/writeCableEnd.ts';

interface Server {
  /** Returns the current state of the cable. */
  readonly readCable: (id: string) => Promise<CableConnectionWithDrum | undefined>;
  readonly write: (write: ServerWrite) => Promise<unknown>;
}

/**
 * Saves the readings at the ends of a cable one after the other, or its drum if only that has changed. If a write
 * fails, the earlier ones stay saved.
 */
export async function saveMuffeCableLength(
  save: CableLengthSave<CableEnd>,
  { readCable, write }: Server,
): Promise<void> {
  const changes = listEndChanges(save);
  for (const { end, values } of changes) {
    const cable = await readCable(save.cable.id);
    const current = cable && cableEndBySide(cable, end.side);
    if (!current) throw new ApiError(409, 'STALE_WRITE');
    const { version } = isAsSeen(current, end) ? current : end;
    await write(writeCableEnd(cable, end, { version, ...values }));
  }
  if (changes.length > 0) return;
  const cable = await readCable(save.cable.id);
  if (!cable) throw new ApiError(409, 'STALE_WRITE');
  const { cableDrumId } = save;
  const path = joinPaths(cablePath(cable), apiPath`/drum`);
  const outcome = searchChange(cableQuery(cable), (now) => ({ cableDrumId: now.cableDrumId ?? null }));
  await write(serverWrite<CableDrumInput>('PATCH', path, { cableDrumId }, outcome));
}

/**
 * Whether an end still has the values that the user has seen. If not, a colleague has changed it: the write then
 * carries the version that the user has seen, and the server refuses it.
 */
function isAsSeen(current: CableEnd, seen: CableEnd): boolean {
  return (
    markerNumber(current) === markerNumber(seen) &&
    current.physicalLabelInstalled === seen.physicalLabelInstalled
  );
}
