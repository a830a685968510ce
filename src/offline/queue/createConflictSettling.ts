import { isOfflineError } from '../offlineError.ts';
import type { OperationPatch, QueuedOperation, StoredPackage, VaultSession } from '../offlineTypes.ts';
import type { RecordShelf } from '../vault/createRecordShelf.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { hasServerRefused, isArchivedCancelled } from './classifyOperation.ts';
import type { FieldWrites } from './createFieldWrites.ts';
import type { ItemChange, OperationQueue } from './createOperationQueue.ts';
import { freeFrom } from './freeFrom.ts';
import { judgeRefused, type Settled } from './judgeRefused.ts';
import { requestUnheard, resendUnheard } from './resendUnheard.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly packages: RecordShelf<StoredPackage>;
  readonly fieldWrites: FieldWrites;
  readonly events: EventTarget;
}

/**
 * Ends refused operations that the stored packages or later entries have made needless, and has those sent again that
 * nothing stands against any more. Gives the ids of what can be delivered by that.
 */
export type SettleConflicts = (session: VaultSession) => Promise<readonly string[]>;

export function createConflictSettling(surroundings: Surroundings): SettleConflicts {
  const { access, queue, packages, fieldWrites, events } = surroundings;

  async function settleProject(session: VaultSession, stored: StoredPackage): Promise<readonly string[]> {
    const operations = await queue.list(session);
    const { settled, sendable, separable } = judgeRefused(operations, stored);
    const endedIds = new Set(settled.map(({ operation }) => operation.wire.operationId));
    const sentIds = new Set(sendable.map(({ operation }) => operation.wire.operationId));
    const freed = operations.filter(
      ({ wire, syncStatus }) =>
        syncStatus !== 'SYNCED' &&
        !endedIds.has(wire.operationId) &&
        !sentIds.has(wire.operationId) &&
        wire.dependsOn.some((id) => endedIds.has(id)),
    );
    const changes: ItemChange[] = [
      ...settled.map(endOf),
      ...sendable.map((unheard) =>
        changeAsJudged(unheard.operation, resendUnheard(unheard, stored, endedIds)),
      ),
      // The server has never heard of the ended operations: it would have what builds on them wait for ever.
      ...freed.map(({ wire }) => ({
        id: wire.operationId,
        change: (item: QueuedOperation) => freeFrom(endedIds, item),
      })),
    ];
    if (changes.length > 0) {
      await storeUnlessFull(() => queue.change(session, changes, { isRepeatable: true }));
    }
    const separate: string[] = [];
    for (const unheard of separable) {
      access.assertVaultKey(session);
      const queued = await fieldWrites
        .queueFieldOperation(requestUnheard(unheard, stored))
        .catch(leaveInConflict);
      if (queued) separate.push(queued.wire.operationId);
    }
    return [...sentIds, ...freed.map(({ wire }) => wire.operationId), ...separate];
  }

  return async (session) => {
    const refused = (await queue.list(session)).filter(
      (operation) => hasServerRefused(operation) && !isArchivedCancelled(operation),
    );
    const deliverable: string[] = [];
    for (const projectId of new Set(refused.map(({ wire }) => wire.projectId))) {
      const stored = (await packages.read(session, projectId))?.value;
      if (stored && !stored.deleted && !stored.revoked) {
        deliverable.push(...(await settleProject(session, stored)));
      }
    }
    if (deliverable.length > 0) events.dispatchEvent(new Event('nrv:offline-queue-updated'));
    return deliverable;
  };
}

function endOf({ operation, by }: Settled): ItemChange {
  // Not as delivered: only what the server has applied counts as that.
  const lastError = by === 'server' ? 'OFFLINE_HELD' : 'OFFLINE_REPLACED';
  return changeAsJudged(operation, { syncStatus: 'REJECTED', lastError, retryCount: 0 });
}

/** Somebody may have discarded it meanwhile, or asked for another try. */
function changeAsJudged({ wire, syncStatus, lastError }: QueuedOperation, patch: OperationPatch): ItemChange {
  const isAsJudged = (item: QueuedOperation) =>
    item.syncStatus === syncStatus && item.lastError === lastError;
  return { id: wire.operationId, change: (item) => (isAsJudged(item) ? patch : undefined) };
}

/** A full device loses nothing: the entry stays where it is. */
function leaveInConflict(failure: unknown): undefined {
  if (isOfflineError(failure, 'OFFLINE_QUOTA') || isOfflineError(failure, 'OFFLINE_QUEUE_FULL')) return;
  throw failure;
}
