import { offlineError } from '../offlineError.ts';
import type { OperationPatch, QueuedOperation, QueueOperations, VaultSession } from '../offlineTypes.ts';
import { brokenOffState } from '../sync/retryState.ts';
import type { RecordCache } from '../vault/createRecordCache.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { hasServerRefused, isArchivedCancelled, isArchivedLegacy } from './classifyOperation.ts';
import type { OperationChange, OperationQueue } from './createOperationQueue.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { listDiscardedWith } from './listDiscardedWith.ts';
import { listWithdrawnPhotos } from './photoRemovals.ts';

interface Dependencies {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly cache: Pick<RecordCache<QueuedOperation>, 'relist'>;
  readonly index: QueueIndex;
  readonly events: EventTarget;
}

export interface Cancelling extends Pick<QueueOperations, 'cancelOperation' | 'retireLegacyReady'> {
  /** Cancels refused uploads whose removal has been requested. */
  readonly discardWithdrawnPhotos: (session: VaultSession) => Promise<void>;
}

/** Withdraws operations from delivery. They stay in the queue as archived. */
export function createCancelling(dependencies: Dependencies): Cancelling {
  const { access, queue, cache, index, events } = dependencies;

  async function cancelOperation(operationId: string): Promise<void> {
    const session = access.requireVault();
    const operations = await queue.list(session);
    // A missing operation has been delivered and purged.
    const discarded = index.get(operationId);
    if (discarded?.wire.operationType === 'PHOTO_UPLOAD') {
      await cancelPhoto(session, discarded);
    } else if (discarded) {
      await cancelAll(session, [discarded, ...listDiscardedWith(operations, discarded)]);
    }
    raiseQueueUpdated();
  }

  /** Also cancels dependent operations that another window queues meanwhile: they would wait forever, unseen. */
  async function cancelAll(session: VaultSession, discarded: readonly QueuedOperation[]): Promise<void> {
    const changed = await queue.change(session, cancellationsOf(discarded));
    if (changed.size === 0) return;
    cache.relist();
    const operations = await queue.list(session);
    const late = new Set(discarded.flatMap((operation) => listDiscardedWith(operations, operation)));
    if (late.size > 0) await cancelAll(session, [...late]);
  }

  /** Throws if the photo may be on the server. Checked during the write: another window may just have sent it. */
  async function cancelPhoto(session: VaultSession, photo: QueuedOperation): Promise<void> {
    const { operationId } = photo.wire;
    const removals = listDiscardedWith(await queue.list(session), photo);
    const cancellations = [{ id: operationId, change: cancelUnsent }, ...cancellationsOf(removals)];
    await queue.endPhoto(session, operationId, cancellations);
  }

  async function discardWithdrawnPhotos(session: VaultSession): Promise<void> {
    for (const photo of listWithdrawnPhotos(await queue.list(session))) await cancelPhoto(session, photo);
  }

  async function retireLegacyReady(operationId: string): Promise<void> {
    const session = access.requireVault();
    const operations = await queue.list(session);
    const retired = index.get(operationId);
    if (retired?.wire.operationType !== 'KVZ_READY' || retired.syncStatus === 'SYNCED') return;
    const freed = operations.filter(({ wire }) => wire.dependsOn.includes(operationId));
    await queue.change(session, [
      { id: operationId, change: () => refusedState('LEGACY_OPERATION_DEPRECATED') },
      ...freed.map(({ wire }) => ({
        id: wire.operationId,
        change: (operation: QueuedOperation) => freeFrom(operationId, operation),
      })),
    ]);
    raiseQueueUpdated();
  }

  function raiseQueueUpdated(): void {
    events.dispatchEvent(new Event('nrv:offline-queue-updated'));
  }

  return { cancelOperation, discardWithdrawnPhotos, retireLegacyReady };
}

/**
 * After an attempt the photo may already be on the server, unless the server has refused it. If its project has been
 * deleted since, the state from before the deletion counts.
 */
function cancelUnsent(photo: QueuedOperation): OperationPatch {
  const before = { ...photo, ...photo.blockedByDeletion };
  const isWaiting = before.syncStatus === 'PENDING' || before.syncStatus === 'RETRYABLE_ERROR';
  const isRefused = hasServerRefused(photo) || hasServerRefused(before);
  if (!isRefused && !(isWaiting && before.retryCount === 0)) throw offlineError('PHOTO_CANCEL_RECONCILE');
  return refusedState('OFFLINE_CANCELLED');
}

function cancellationsOf(operations: readonly QueuedOperation[]): OperationChange[] {
  return operations.map(({ wire }) => ({
    id: wire.operationId,
    change: (operation) => {
      if (isArchivedLegacy(operation) || isArchivedCancelled(operation)) return undefined;
      return { ...refusedState('OFFLINE_CANCELLED'), retryCount: countDoubtfulTries(operation) };
    },
  }));
}

/** The number of attempts after which the server may have applied the operation: 0 if it was refused. */
export function countDoubtfulTries(operation: QueuedOperation): number {
  if (hasServerRefused(operation)) return 0;
  return operation.syncStatus === 'SYNCING' ? brokenOffState(operation).retryCount : operation.retryCount;
}

/** Clears `blockedByDeletion`: otherwise the return of a deleted project would revive the discarded operation. */
function refusedState(lastError: string): OperationPatch {
  return { syncStatus: 'REJECTED', lastError, blockedByDeletion: undefined };
}

function freeFrom(endedId: string, { wire, lastError }: QueuedOperation): OperationPatch {
  const isWaiting = lastError === 'OFFLINE_DEPENDENCY_PENDING';
  return {
    wire: { ...wire, dependsOn: wire.dependsOn.filter((id) => id !== endedId) },
    ...(isWaiting && { syncStatus: 'PENDING', lastError: null, nextRetryAt: 0 }),
  };
}
