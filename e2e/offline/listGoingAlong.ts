import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';

/** Stands in for the queue's own: no card names more than its entry yet. */
export function listGoingAlong(
  _operations: readonly QueuedOperation[],
  _operation: QueuedOperation,
): readonly QueuedOperation[] {
  return [];
}
