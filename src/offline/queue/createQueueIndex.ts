import type { QueuedOperation } from '../offlineTypes.ts';
import { operationResourceKey } from './operationResourceKey.ts';

export interface QueueIndex {
  /** Updates the index with an operation as stored; undefined if it was removed or can't be read. */
  readonly take: (operationId: string, operation: QueuedOperation | undefined) => void;
  readonly clear: () => void;
  readonly get: (operationId: string) => QueuedOperation | undefined;
  readonly count: () => number;
  /** The whole queue, ordered by `localSequence`. Keeps its reference until something changes. */
  readonly list: () => readonly QueuedOperation[];
  /**
   * Operations that write the resource or increment its version, ordered by `localSequence`. Includes delivered
   * operations that have been removed from the queue.
   */
  readonly touching: (resource: string) => readonly QueuedOperation[];
}

/** In-memory index of the queue, by operation id and by written resource. */
export function createQueueIndex(): QueueIndex {
  const byId = new Map<string, QueuedOperation>();
  const byResource = new Map<string, Map<string, QueuedOperation>>();
  let inOrder: QueuedOperation[] = [];
  let listed: readonly QueuedOperation[] | undefined;

  function take(operationId: string, operation: QueuedOperation | undefined): void {
    listed = undefined;
    if (!operation) {
      const known = byId.get(operationId);
      if (known) remove(operationId, known);
      return;
    }
    byId.set(operationId, operation);
    place(operation);
    for (const resource of resourcesOf(operation)) {
      const touching = byResource.get(resource) ?? new Map<string, QueuedOperation>();
      byResource.set(resource, touching.set(operationId, operation));
    }
  }

  function place(operation: QueuedOperation): void {
    const position = findPosition(inOrder, operation.localSequence);
    const isKnown = inOrder[position]?.localSequence === operation.localSequence;
    inOrder.splice(position, isKnown ? 1 : 0, operation);
  }

  function remove(operationId: string, operation: QueuedOperation): void {
    byId.delete(operationId);
    inOrder.splice(findPosition(inOrder, operation.localSequence), 1);
    // Delivered operations stay indexed by resource: new writes may still be based on data older than them.
    if (operation.syncStatus === 'SYNCED') return;
    for (const resource of resourcesOf(operation)) byResource.get(resource)?.delete(operationId);
  }

  return {
    take,
    clear: () => {
      byId.clear();
      byResource.clear();
      inOrder = [];
      listed = undefined;
    },
    get: (operationId) => byId.get(operationId),
    count: () => byId.size,
    list: () => {
      listed ??= Object.freeze([...inOrder]);
      return listed;
    },
    touching: (resource) =>
      [...(byResource.get(resource)?.values() ?? [])].sort((a, b) => a.localSequence - b.localSequence),
  };
}

function resourcesOf({ wire, effects }: QueuedOperation): Set<string> {
  return new Set([operationResourceKey(wire), ...effects.map(({ resource }) => resource)]);
}

/** The position at which an operation with this sequence number is, or has to be inserted. */
function findPosition(inOrder: readonly QueuedOperation[], localSequence: number): number {
  let [start, end] = [0, inOrder.length];
  while (start < end) {
    const middle = (start + end) >> 1;
    if ((inOrder[middle]?.localSequence ?? 0) < localSequence) start = middle + 1;
    else end = middle;
  }
  return start;
}
