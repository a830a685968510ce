import { useCallback } from 'react';
import { useVaultReading } from '../offline/hooks/useVaultReading.ts';
import type { OfflineLayer, QueuedOperation } from '../offline/offlineTypes.ts';
import { findQueuedOperations } from '../offline/queue/findQueuedOperations.ts';
import { useRefreshAfterDelivery } from './useRefreshAfterDelivery.ts';

export interface PhotoQueue {
  /** What is queued for this object, in local order. */
  readonly operations: readonly QueuedOperation[];
  readonly isSpaceLow: boolean;
  /** The device was told that its user may no longer see this object's photos. */
  readonly isAccessRevoked: boolean;
  readonly error?: unknown;
}

const EMPTY_QUEUE: PhotoQueue = { operations: [], isSpaceLow: false, isAccessRevoked: false };

/** The part of an object's photos that lies on the device, for as long as this user's vault is open. */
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

/** A package that came after the refusal shows that access is back. */
async function hasUsablePackage(layer: OfflineLayer, projectId: string): Promise<boolean> {
  const stored = await layer.readVaultRecord('package', projectId);
  return stored !== undefined && !stored.revoked;
}

async function isSpaceLow(layer: OfflineLayer): Promise<boolean> {
  try {
    return (await layer.checkPhotoBudget({ appPhotoBytes: await layer.countPhotoBytes() })).lowSpace;
  } catch {
    return false; // Saving a photo checks the space again, and tells.
  }
}
