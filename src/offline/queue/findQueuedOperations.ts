import type { QueuedOperation } from '../offlineTypes.ts';
import { memoizeByReference } from '../packages/memoizeByReference.ts';

export function findQueuedOperations(
  operations: readonly QueuedOperation[],
  objectId: string,
): readonly QueuedOperation[] {
  return groupByObject(operations).get(objectId) ?? [];
}

const groupByObject = memoizeByReference((operations: readonly QueuedOperation[]) => {
  const byObject = new Map<string, QueuedOperation[]>();
  for (const operation of operations) {
    const ofObject = byObject.get(operation.wire.objectId);
    if (ofObject) ofObject.push(operation);
    else byObject.set(operation.wire.objectId, [operation]);
  }
  return byObject;
});
