import { useCallback } from 'react';
import { useVaultReading } from '../offline/hooks/useVaultReading.ts';
import type { OfflineLayer, QueuedOperation } from '../offline/offlineTypes.ts';
import { findQueuedOperations } from '../offline/queue/findQueuedOperations.ts';
import { useRefreshAfterDelivery } from './useRefreshAfterDelivery.ts';

export interface PhotoQueue {
  /** The operations queued for this object, ordered by `localSequence`. */
  readonly operations: readonly QueuedOperation[];
  readonly isSpaceLow: boolean;
  /** Whether the server has denied the user access to this object's photos, as far as the device knows. */
  readonly isAccessRevoked: boolean;
  readonly error?: unknown;
}

const EMPTY_QUEUE: PhotoQueue = { operations: [], isSpaceLow: false, isAccessRevoked: false };

/**
 * Returns the operations queued for an object, among them its photos. Only available while the user's vault is
 * open.
 */
export function usePhotoQueue(projectId: string, objectId: string, userId: string): PhotoQueue {
  const read = useCallback(
    (from: OfflineLayer) => readPhotoQueue(from, projectId, objectId),
    [projectId, objectId],
  );
  const reading = useVaultReading(read, userId).value;
  useRefreshAfterDelivery(projectId, reading?.operations);
  return reading ?? EMPTY_QUEUE;
}

async function readPhotoQueue(layer: OfflineLayer, projectId: string, objectId: string): Promise<PhotoQueue> {
  try {
    const operations = findQueuedOperations(await layer.listOperations(), objectId).filter(
      ({ wire }) => wire.projectId === projectId,
    );
    return {
      operations,
      isSpaceLow: await isSpaceLow(layer),
      isAccessRevoked: operations.some(isRevoked) && !(await hasUsablePackage(layer, projectId)),
    };
  } catch (error) {
    return { ...EMPTY_QUEUE, error };
  }
}

function isRevoked({ lastError }: QueuedOperation): boolean {
  return lastError === 'OFFLINE_ACCESS_REVOKED';
}

/** Whether the project has a usable package. It was stored after the refusal, so the user has access again. */
async function hasUsablePackage(layer: OfflineLayer, projectId: string): Promise<boolean> {
  const stored = await layer.readVaultRecord('package', projectId);
  return stored !== undefined && !stored.revoked;
}

async function isSpaceLow(layer: OfflineLayer): Promise<boolean> {
  try {
    return (await layer.checkPhotoBudget({ appPhotoBytes: await layer.countPhotoBytes() })).lowSpace;
  } catch {
    return false; // Saving a photo checks the space again and reports errors.
  }
}
