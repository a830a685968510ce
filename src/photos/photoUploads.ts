import type { OperationWire } from '../core/contracts/operations.ts';
import type { QueuedOperation } from '../offline/offlineTypes.ts';
import { isArchivedCancelled } from '../offline/queue/classifyOperation.ts';

/** The queued upload of a photo. */
export type PhotoUpload = QueuedOperation & {
  readonly wire: Extract<OperationWire, { operationType: 'PHOTO_UPLOAD' }>;
};

/** Whether the operation is an upload whose image is still on the device. */
export function isOpenUpload(operation: QueuedOperation): operation is PhotoUpload {
  const isUpload = operation.wire.operationType === 'PHOTO_UPLOAD';
  return isUpload && operation.syncStatus !== 'SYNCED' && !isArchivedCancelled(operation);
}
