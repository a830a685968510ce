import type { QueuedOperation } from './offlineTypes.ts';
import { operationResourceKey } from './operationResourceKey.ts';

export interface QueueIndex {
  /** Takes an item as it is now stored; none when it was removed or can't be read. */
  readonly take: (operationId: string, operation: QueuedOperation | undefined) => void;
  readonly clear: () => void;
  readonly get: (operationId: string) => QueuedOperation | undefined;
  /** The whole queue in local order: the same list until something changes. */
  readonly list: () => readonly QueuedOperation[];
  /** What writes the resource or raises its version, in local order; delivered operations even after their removal. */
  readonly touching: (resource: string) => readonly QueuedOperation[];
}

/** The queue in memory, found by id and by what it writes. */
export function createQueueIndex(): QueueIndex {
  const byId = new Map<string, QueuedOperation>();
  const byResource = new Map<string, Map<string, QueuedOperation>>();
  let listed: readonly QueuedOperation[] | undefined;

  function take(operationId: string, operation: QueuedOperation | undefined): void {
    if (!operation) {
      remove(operationId);
      return;
    }
    byId.set(operationId, operation);
    listed = undefined;
    for (const resource of resourcesOf(operation)) {
      const touching = byResource.get(resource) ?? new Map<string, QueuedOperation>();
      byResource.set(resource, touching.set(operationId, operation));
    }
  }

  function remove(operationId: string): void {
    const operation = byId.get(operationId);
    if (!operation) return;
    byId.delete(operationId);
    listed = undefined;
    // A screen may still show data from before its delivery, and write by the version that it sees there.
    if (operation.syncStatus === 'SYNCED') return;
    for (const resource of resourcesOf(operation)) byResource.get(resource)?.delete(operationId);
  }

  return {
    take,
    clear: () => {
      byId.clear();
      byResource.clear();
      listed = undefined;
    },
    get: (operationId) => byId.get(operationId),
    list: () => {
      listed ??= Object.freeze([...byId.values()].sort(byLocalSequence));
      return listed;
    },
    touching: (resource) => [...(byResource.get(resource)?.values() ?? [])].sort(byLocalSequence),
  };
}

function resourcesOf({ wire, effects }: QueuedOperation): Set<string> {
  return new Set([operationResourceKey(wire), ...effects.map(({ resource }) => resource)]);
}

function byLocalSequence(a: QueuedOperation, b: QueuedOperation): number {
  return a.localSequence - b.localSequence;
}
