import {
  type MuffeCassetteCount,
  readMuffeCassetteCount,
} from '../../editing/pickers/MuffeCassetteChoice.tsx';
import type { ObjectWork } from './ObjectWork.ts';

/** The number of cassettes that the crew has chosen for a closure, with queued changes applied. */
export function readCassetteChoice({
  object,
  snapshot,
  latest,
}: Pick<ObjectWork, 'object' | 'snapshot' | 'latest'>): MuffeCassetteCount | null {
  const queued = latest('MUFFE_CASSETTES', object.id);
  return readMuffeCassetteCount(
    queued ? queued.wire.payload.installedCassettes : snapshot.installedCassettes,
  );
}
