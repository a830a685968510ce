import type { OperationWire } from '../core/contracts/operations.ts';
import { isArchivedCancelled } from '../offline/classifyOperation.ts';
import type { QueuedOperation } from '../offline/offlineTypes.ts';

/** A photo that is on its way from the device. */
export type PhotoUpload = QueuedOperation & {
  readonly wire: Extract<OperationWire, { operationType: 'PHOTO_UPLOAD' }>;
};

/** An upload whose image is still on the device. */
export function isOpenUpload(operation: QueuedOperation): operation is PhotoUpload {
  const isUpload = operation.wire.operationType === 'PHOTO_UPLOAD';
  return isUpload && operation.syncStatus !== 'SYNCED' && !isArchivedCancelled(operation);
}

/** The server has said no. What is parked with its deleted project only waits for the project's return. */
export function isRefused({ syncStatus, lastError }: QueuedOperation): boolean {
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
export function listWithdrawnUploads(operations: readonly QueuedOperation[]): PhotoUpload[] {
  const beingRemoved = listPhotosBeingRemoved(operations);
  return operations
    .filter(isOpenUpload)
    .filter((upload) => isRefused(upload) && upload.blockedByDeletion === undefined)
    .filter(({ wire }) => beingRemoved.has(wire.operationId));
}
