import type { QueuedOperation } from '../offlineTypes.ts';
import { isArchivedCancelled } from './classifyOperation.ts';

/** All that is discarded with the operation: whatever waits for it, directly or not. Takes the queue in local order. */
export function listGoingAlong(
  operations: readonly QueuedOperation[],
  { wire }: Pick<QueuedOperation, 'wire'>,
): readonly QueuedOperation[] {
  const discarded = new Set([wire.operationId]);
  return operations.filter((operation) => {
    const { operationId, operationType, dependsOn } = operation.wire;
    if (operationId === wire.operationId) return false;
    if (operation.syncStatus === 'SYNCED' || isArchivedCancelled(operation)) return false;
    // Whoever takes back that a splice is done hasn't begun it either.
    const isItsStart = operationType === 'SPLICE_START' && wire.dependsOn.includes(operationId);
    if (!isItsStart && !dependsOn.some((id) => discarded.has(id))) return false;
    discarded.add(operationId);
    return true;
  });
}
