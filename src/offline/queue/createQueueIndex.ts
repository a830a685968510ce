import type { QueuedOperation } from '../offlineTypes.ts';
import { operationResourceKey } from './operationResourceKey.ts';

export interface QueueIndex {
  /** Takes an operation as it is now stored; none when it was removed or can't be read. */
  readonly take: (operationId: string, operation: QueuedOperation | undefined) => void;
  readonly clear: () => void;
  readonly get: (operationId: string) => QueuedOperation | undefined;
  readonly count: () => number;
  /** The whole queue in local order: the same list until something changes. */
  readonly list: () => readonly QueuedOperation[];
  /** What writes the resource or raises its version, in local order; delivered operations even after their removal. */
  readonly touching: (resource: string) => readonly QueuedOperation[];
}

/** The queue in memory, found by id and by what it writes. */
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
    // A screen may still show data from before its delivery, and write by the version that it sees there.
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

/** Where an operation with this number stands or belongs. Nearly always that is the end. */
function findPosition(inOrder: readonly QueuedOperation[], localSequence: number): number {
  let [start, end] = [0, inOrder.length];
  while (start < end) {
    const middle = (start + end) >> 1;
    if ((inOrder[middle]?.localSequence ?? 0) < localSequence) start = middle + 1;
    else end = middle;
  }
  return start;
}
