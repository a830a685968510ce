import type { OperationPatch, QueuedOperation, StoredPackage, VaultSession } from '../offlineTypes.ts';
import type { RecordShelf } from '../vault/createRecordShelf.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { hasServerRefused, isArchivedCancelled } from './classifyOperation.ts';
import type { ItemChange, OperationQueue } from './createOperationQueue.ts';
import { findSettled, type Settled } from './findSettled.ts';
import { freeFrom } from './freeFrom.ts';

interface Surroundings {
  readonly queue: OperationQueue;
  readonly packages: RecordShelf<StoredPackage>;
}

/** Ends refused operations that the stored packages or later entries have made needless. What waited for one goes on. */
export function createConflictSettling({ queue, packages }: Surroundings) {
  return async (session: VaultSession): Promise<void> => {
    const refused = (await queue.list(session)).filter(
      (operation) => hasServerRefused(operation) && !isArchivedCancelled(operation),
    );
    for (const projectId of new Set(refused.map(({ wire }) => wire.projectId))) {
      const stored = (await packages.read(session, projectId))?.value;
      if (!stored || stored.deleted || stored.revoked) continue;
      const operations = await queue.list(session);
      const settled = findSettled(operations, stored);
      if (settled.length === 0) continue;
      const changes = [
        ...settled.map(endOf),
        ...goOnWithout(new Set(settled.map(({ operation }) => operation.wire.operationId)), operations),
      ];
      await storeUnlessFull(() => queue.change(session, changes, { isRepeatable: true }));
    }
  };
}

function endOf({ operation, by }: Settled): ItemChange {
  const { wire, syncStatus } = operation;
  // Not as delivered: only what the server has applied counts as that.
  const lastError = by === 'server' ? 'OFFLINE_HELD' : 'OFFLINE_REPLACED';
  const end: OperationPatch = { syncStatus: 'REJECTED', lastError, retryCount: 0 };
  // Somebody may have asked for another try meanwhile.
  return { id: wire.operationId, change: (item) => (item.syncStatus === syncStatus ? end : undefined) };
}

/** The server has never heard of the ended operations: it would have what builds on them wait for ever. */
function goOnWithout(endedIds: ReadonlySet<string>, operations: readonly QueuedOperation[]): ItemChange[] {
  return operations
    .filter(
      ({ wire, syncStatus }) =>
        syncStatus !== 'SYNCED' &&
        !endedIds.has(wire.operationId) &&
        wire.dependsOn.some((id) => endedIds.has(id)),
    )
    .map(({ wire }) => ({ id: wire.operationId, change: (item) => freeFrom(endedIds, item) }));
}
