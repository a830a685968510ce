import type { QueuedOperation } from '../offlineTypes.ts';
import { isArchivedCancelled } from './classifyOperation.ts';

/**
 * What makes no sense without the operation, and is discarded with it: the other step of a splice, the removal of a photo.
 * Whatever else waits for it only waits for its turn.
 */
export function listGoingAlong(
  operations: readonly QueuedOperation[],
  { wire }: QueuedOperation,
): readonly QueuedOperation[] {
  return operations.filter(({ wire: other, ...delivery }) => {
    if (delivery.syncStatus === 'SYNCED' || isArchivedCancelled(delivery)) return false;
    if (other.operationType === 'PHOTO_DELETE') return other.payload.photoId === wire.operationId;
    const areSteps = wire.operationType.startsWith('SPLICE_') && other.operationType.startsWith('SPLICE_');
    const isChained =
      other.dependsOn.includes(wire.operationId) || wire.dependsOn.includes(other.operationId);
    return areSteps && isChained;
  });
}
