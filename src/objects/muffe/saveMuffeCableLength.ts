import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type {
  CableConnectionWithDrum,
  CableDrumInput,
  CableEnd,
  CableEndInput,
} from '../../core/contracts/cables.ts';
import { cableEndBySide, markerNumber } from '../../editing/cableEnds.ts';
import { type CableLengthSave, listEndChanges, type MarkerValues } from '../../editing/cableLengthEntry.ts';

interface Server {
  /** The cable as it is now. */
  readonly readCable: (id: string) => Promise<CableConnectionWithDrum | undefined>;
  readonly write: (write: ServerWrite) => Promise<unknown>;
}

/** Writes what was read at a cable's ends, one after the other. What got through before a failure stays. */
export async function saveMuffeCableLength(
  save: CableLengthSave<CableEnd>,
  { readCable, write }: Server,
): Promise<void> {
  const changes = listEndChanges(save);
  for (const { end, values } of changes) {
    const cable = await readCable(save.cable.id);
    const current = cable && cableEndBySide(cable, end.side);
    if (!current) throw new ApiError(409, 'STALE_WRITE');
    if (isStored(cable, current, values)) continue;
    const { version } = isAsSeen(current, end) ? current : end;
    const path = joinPaths(pathOf(cable), apiPath`/ends/${end.side}`);
    await write(serverWrite<CableEndInput>('PATCH', path, { version, ...values }));
  }
  if (changes.length > 0) return;
  const cable = await readCable(save.cable.id);
  if (!cable) throw new ApiError(409, 'STALE_WRITE');
  const { cableDrumId } = save;
  await write(
    serverWrite<CableDrumInput>('PATCH', joinPaths(pathOf(cable), apiPath`/drum`), { cableDrumId }),
  );
}

function pathOf({ projectId, id }: CableConnectionWithDrum) {
  return apiPath`/projects/${projectId}/cables/${id}`;
}

/** It got through the first time, only its answer didn't. */
function isStored(cable: CableConnectionWithDrum, end: CableEnd, values: MarkerValues): boolean {
  const { marker, physicalLabelInstalled = end.physicalLabelInstalled, cableDrumId } = values;
  return (
    markerNumber(end) === marker &&
    end.physicalLabelInstalled === physicalLabelInstalled &&
    (cableDrumId === undefined || (cable.cableDrumId ?? null) === cableDrumId)
  );
}

/** A colleague's change is refused by the server, over the version that its user has seen. */
function isAsSeen(current: CableEnd, seen: CableEnd): boolean {
  return (
    markerNumber(current) === markerNumber(seen) &&
    current.physicalLabelInstalled === seen.physicalLabelInstalled
  );
}
