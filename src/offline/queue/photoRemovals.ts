import type { QueuedOperation } from '../offlineTypes.ts';
import { isArchivedCancelled } from './classifyOperation.ts';

/** The server has said no. What is parked with its deleted project only waits for the project's return. */
export function isRefused({
  syncStatus,
  lastError,
}: Pick<QueuedOperation, 'syncStatus' | 'lastError'>): boolean {
  return syncStatus === 'REJECTED' || (syncStatus === 'CONFLICT' && lastError !== 'PROJECT_DELETED');
}

/** The photos whose removal is on its way. */
export function listPhotosBeingRemoved(operations: readonly QueuedOperation[]): ReadonlySet<string> {
  return new Set(
    operations.flatMap((operation) =>
      operation.wire.operationType === 'PHOTO_DELETE' && !isRefused(operation)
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
      isRefused(operation) &&
      operation.blockedByDeletion === undefined &&
      !isArchivedCancelled(operation),
  );
  if (refused.length === 0) return refused;
  const beingRemoved = listPhotosBeingRemoved(operations);
  return refused.filter(({ wire }) => beingRemoved.has(wire.operationId));
}
