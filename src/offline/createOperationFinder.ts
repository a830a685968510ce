import { addedTo } from './addedTo.ts';
import type { QueuedOperation } from './offlineTypes.ts';

type OperationsByObject = Map<string, QueuedOperation[]>;

/**
 * Finds the operations on one record in a queue, in the queue's order. What it needs for that grows with the queue
 * instead of being built anew, so each finder is for one kind of list.
 */
export function createOperationFinder() {
  const indexes = new WeakMap<readonly QueuedOperation[], OperationsByObject>();
  let latest: WeakRef<readonly QueuedOperation[]> | undefined;

  function indexOf(operations: readonly QueuedOperation[]): OperationsByObject {
    const known = indexes.get(operations);
    if (known) return known;
    const former = latest?.deref();
    const formerIndex = former && indexes.get(former);
    const added = former && addedTo(former, operations);
    const isContinued = formerIndex !== undefined && added !== undefined;
    if (isContinued) indexes.delete(former);
    const index = addAll(isContinued ? formerIndex : new Map(), isContinued ? added : operations);
    indexes.set(operations, index);
    latest = new WeakRef(operations);
    return index;
  }

  return (operations: readonly QueuedOperation[], objectId: string): readonly QueuedOperation[] =>
    indexOf(operations).get(objectId) ?? [];
}

function addAll(index: OperationsByObject, operations: readonly QueuedOperation[]): OperationsByObject {
  for (const operation of operations) {
    const { objectId } = operation.wire;
    // A list that was handed out stays as it is.
    index.set(objectId, [...(index.get(objectId) ?? []), operation]);
  }
  return index;
}
