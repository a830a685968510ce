import {
  type MuffeCassetteCount,
  readMuffeCassetteCount,
} from '../../editing/pickers/MuffeCassetteChoice.tsx';
import type { ObjectWork } from './ObjectWork.ts';

/** The size of a closure that the crew has chosen. */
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
