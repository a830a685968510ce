import { parseOperationWire } from '../core/contracts/operations.ts';
import type { OfflineLayer, QueuedOperation } from '../offline/offlineTypes.ts';
import { hasServerRefused } from '../offline/queue/classifyOperation.ts';
import type { PhotoTarget } from './photoRequest.ts';

export interface PhotoRemoval extends PhotoTarget {
  readonly photoId: string;
  readonly version: number;
  /** The photo's upload, if it is still in the queue. */
  readonly upload?: QueuedOperation;
}

/**
 * Removes a photo: discards its upload if the server can't have the photo yet, otherwise queues a removal. Throws
 * if the upload has started in the meantime.
 */
export async function queuePhotoDelete(
  layer: Pick<OfflineLayer, 'cancelOperation' | 'enqueueOperation' | 'getVaultUserId'>,
  { projectId, objectId, kind, photoId, version, upload }: PhotoRemoval,
): Promise<void> {
  if (upload && isOnDeviceOnly(upload)) {
    await layer.cancelOperation(upload.wire.operationId);
    return;
  }
  // The upload may reach the server or be there already, so the removal has to be delivered after it.
  const isUnderWay = upload !== undefined && upload.syncStatus !== 'SYNCED';
  await layer.enqueueOperation(
    parseOperationWire({
      schemaVersion: 1,
      operationId: crypto.randomUUID(),
      userId: layer.getVaultUserId(),
      projectId,
      objectId,
      objectType: kind,
      operationType: 'PHOTO_DELETE',
      baseVersion: version,
      createdAt: new Date().toISOString(),
      dependsOn: isUnderWay ? [upload.wire.operationId] : [],
      payload: { photoId },
    }),
  );
}

function isOnDeviceOnly(upload: QueuedOperation): boolean {
  return hasServerRefused(upload) || (upload.syncStatus === 'PENDING' && upload.retryCount === 0);
}
