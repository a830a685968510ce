import type { QueuedOperation } from '../offlineTypes.ts';
import { addedTo } from './addedTo.ts';

type OperationsByObject = Map<string, QueuedOperation[]>;

/**
 * Finds the operations on one record in a queue, in the queue's order. What it needs for that grows with the queue
 * instead of being built anew, so each finder is for one kind of list.
 */
export function createOperationFinder() {
  const indexes = new WeakMap<readonly QueuedOperation[], OperationsByObject>();
  let latest: WeakRef<readonly QueuedOperation[]> | undefined;

  function indexOf(operations: readonly QueuedOperation[]): OperationsByObject {
    const index = indexes.get(operations) ?? continueIndex(operations) ?? addAll(new Map(), operations);
    indexes.set(operations, index);
    latest = new WeakRef(operations);
    return index;
  }

  /** Takes the index of the list that this one has grown from. */
  function continueIndex(operations: readonly QueuedOperation[]): OperationsByObject | undefined {
    const former = latest?.deref();
    const index = former && indexes.get(former);
    const added = former && addedTo(former, operations);
    if (!former || !index || !added) return undefined;
    indexes.delete(former);
    return addAll(index, added);
  }

  // A copy: what was handed out must not grow.
  return (operations: readonly QueuedOperation[], objectId: string): readonly QueuedOperation[] => [
    ...(indexOf(operations).get(objectId) ?? []),
  ];
}

function addAll(index: OperationsByObject, operations: readonly QueuedOperation[]): OperationsByObject {
  for (const operation of operations) {
    const ofObject = index.get(operation.wire.objectId);
    if (ofObject) ofObject.push(operation);
    else index.set(operation.wire.objectId, [operation]);
  }
  return index;
}
