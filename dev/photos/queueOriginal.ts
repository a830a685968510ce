import { parseOperationWire } from '../../src/core/contracts/operations.ts';
import type { OfflineLayer, QueuedOperation } from '../../src/offline/offlineTypes.ts';
import { encodePicture } from '../../src/photos/encodePicture.ts';

interface Place {
  readonly projectId: string;
  /** Id of a cabinet. */
  readonly objectId: string;
}

/**
 * Queues bytes as if they were a photo from the gallery. They aren't checked, so that tests can fill up a device
 * quickly.
 */
export async function queueOriginal(
  layer: OfflineLayer,
  { projectId, objectId }: Place,
  bytes: Uint8Array<ArrayBuffer>,
): Promise<QueuedOperation> {
  const { data, ...picture } = await encodePicture(bytes);
  const wire = parseOperationWire({
    schemaVersion: 1,
    operationId: crypto.randomUUID(),
    userId: layer.getVaultUserId(),
    projectId,
    objectId,
    objectType: 'Kvz',
    operationType: 'PHOTO_UPLOAD',
    baseVersion: 0,
    createdAt: new Date().toISOString(),
    dependsOn: [],
    payload: {
      ...picture,
      taskId: objectId,
      scope: { type: 'GENERAL' },
      comment: '',
      capturedAt: null,
      gps: null,
      timeSource: 'GALLERY',
      watermarkVersion: 0,
      mime: 'image/jpeg',
      width: 1600,
      height: 1200,
    },
  });
  return await layer.enqueueWithLease({ wire, attachment: { data, thumb: data.slice(0, 4000) } });
}
