import type { QueuedOperation } from '../offlineTypes.ts';
import { isArchivedCancelled } from './classifyOperation.ts';

/**
 * The operations to discard together with this one: all that depend on it, directly or not. Expects `operations`
 * ordered by `localSequence`.
 */
export function listDiscardedWith(
  operations: readonly QueuedOperation[],
  { wire }: Pick<QueuedOperation, 'wire'>,
): readonly QueuedOperation[] {
  const discarded = new Set([wire.operationId]);
  return operations.filter((operation) => {
    const { operationId, operationType, dependsOn } = operation.wire;
    if (operationId === wire.operationId) return false;
    if (operation.syncStatus === 'SYNCED' || isArchivedCancelled(operation)) return false;
    // Discarding the completion of a splice also discards its start.
    const isItsStart = operationType === 'SPLICE_START' && wire.dependsOn.includes(operationId);
    if (!isItsStart && !dependsOn.some((id) => discarded.has(id))) return false;
    discarded.add(operationId);
    return true;
  });
}
