import type { QueuedOperation } from '../offlineTypes.ts';
import { hasServerRefused, isArchivedCancelled } from './classifyOperation.ts';

/** Ids of photos whose removal has been queued and not refused. */
export function listPhotosBeingRemoved(operations: readonly QueuedOperation[]): ReadonlySet<string> {
  return new Set(
    operations.flatMap((operation) =>
      operation.wire.operationType === 'PHOTO_DELETE' && !hasServerRefused(operation)
        ? [operation.wire.payload.photoId]
        : [],
    ),
  );
}

/**
 * Refused uploads whose removal has been requested: the removal would wait for them forever. Excludes uploads that
 * are only parked with an inaccessible project, since they may still arrive.
 */
export function listWithdrawnPhotos(operations: readonly QueuedOperation[]): QueuedOperation[] {
  const refused = operations.filter(
    (operation) =>
      operation.wire.operationType === 'PHOTO_UPLOAD' &&
      hasServerRefused(operation) &&
      operation.blockedByDeletion === undefined &&
      !isArchivedCancelled(operation),
  );
  if (refused.length === 0) return refused;
  const beingRemoved = listPhotosBeingRemoved(operations);
  return refused.filter(({ wire }) => beingRemoved.has(wire.operationId));
}
