import type { ObjectWork } from './ObjectWork.ts';

/** The size of a closure that the crew has chosen. Any other number counts as not chosen yet. */
export function readCassetteChoice({
  object,
  snapshot,
  latest,
}: Pick<ObjectWork, 'object' | 'snapshot' | 'latest'>): 6 | 12 | null {
  const queued = latest('MUFFE_CASSETTES', object.id);
  const count = queued ? queued.wire.payload.installedCassettes : snapshot.installedCassettes;
  return count === 6 || count === 12 ? count : null;
}
