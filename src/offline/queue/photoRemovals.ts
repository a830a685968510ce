import type { QueuedOperation } from '../offlineTypes.ts';
import { hasServerRefused, isArchivedCancelled } from './classifyOperation.ts';

/** The photos whose removal is on its way. */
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
 * Uploads that the server refused after their removal had been asked for: the removal would wait for them for ever. One
 * that is refused only as long as the project is out of reach may still arrive.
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
