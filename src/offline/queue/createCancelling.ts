import { offlineError } from '../offlineError.ts';
import type { OperationPatch, QueuedOperation, QueueOperations, VaultSession } from '../offlineTypes.ts';
import { brokenOffState } from '../sync/retryState.ts';
import { type PhotoStorage, photoDeletions } from '../vault/createPhotoStorage.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { hasServerRefused, isArchivedCancelled, isArchivedLegacy } from './classifyOperation.ts';
import type { ItemChange, OperationQueue } from './createOperationQueue.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { freeFrom } from './freeFrom.ts';
import { listWithdrawnPhotos } from './photoRemovals.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly index: QueueIndex;
  readonly photos: PhotoStorage;
  readonly events: EventTarget;
}

export interface Cancelling extends Pick<QueueOperations, 'cancelOperation' | 'retireLegacyReady'> {
  /** Ends what nobody wants any more and the server doesn't take. */
  readonly discardWithdrawnPhotos: (session: VaultSession) => Promise<void>;
}

/** Takes operations out of delivery. They stay in the queue as archived. */
export function createCancelling({ access, queue, index, photos, events }: Surroundings): Cancelling {
  async function cancelOperation(operationId: string): Promise<void> {
    const session = access.requireVault();
    const operations = await queue.list(session);
    if (index.get(operationId)?.wire.operationType === 'PHOTO_UPLOAD') {
      await cancelPhoto(session, operationId);
    } else {
      await queue.change(
        session,
        cancellationsOf(findChain(operations, findBeginning(operations, operationId))),
      );
    }
    raiseQueueUpdated();
  }

  /** Fails when the photo is on its way by the time of writing, in whichever window. */
  async function cancelPhoto(session: VaultSession, operationId: string): Promise<void> {
    const removals = (await queue.list(session)).filter(
      ({ wire }) => wire.operationType === 'PHOTO_DELETE' && wire.payload.photoId === operationId,
    );
    const changes = [{ id: operationId, change: cancelUnsent }, ...cancellationsOf(removals)];
    const further = photoDeletions(operationId);
    const cancel = () => queue.change(session, changes, { further });
    // On a full disk the image has to make room before its end can be noted.
    if (await storeUnlessFull(cancel)) return;
    await photos.deletePhotoData(operationId);
    await cancel();
  }

  async function discardWithdrawnPhotos(session: VaultSession): Promise<void> {
    for (const { wire } of listWithdrawnPhotos(await queue.list(session))) {
      await cancelPhoto(session, wire.operationId);
    }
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
        change: (item: QueuedOperation) => freeFrom(new Set([operationId]), item),
      })),
    ]);
    raiseQueueUpdated();
  }

  function raiseQueueUpdated(): void {
    events.dispatchEvent(new Event('nrv:offline-queue-updated'));
  }

  return { cancelOperation, discardWithdrawnPhotos, retireLegacyReady };
}

/** The start of a splice that was marked as done by mistake was a mistake, too, unless the server has it already. */
function findBeginning(operations: readonly QueuedOperation[], operationId: string): string {
  const discarded = operations.find(({ wire }) => wire.operationId === operationId)?.wire;
  const start = operations.find(
    ({ wire, syncStatus }) =>
      wire.operationType === 'SPLICE_START' &&
      syncStatus !== 'SYNCED' &&
      discarded?.operationType === 'SPLICE_COMPLETE' &&
      discarded.dependsOn.includes(wire.operationId),
  );
  return start?.wire.operationId ?? operationId;
}

/** An operation with all that wait on it, directly or not: these always come after it. */
function findChain(operations: readonly QueuedOperation[], operationId: string): QueuedOperation[] {
  const chain = new Set([operationId]);
  for (const { wire } of operations) {
    if (wire.dependsOn.some((id) => chain.has(id))) chain.add(wire.operationId);
  }
  return operations.filter(({ wire }) => chain.has(wire.operationId));
}

/** One that was tried may be on the server already, unless the server refused it. */
function cancelUnsent(photo: QueuedOperation): OperationPatch {
  const isWaiting = photo.syncStatus === 'PENDING' || photo.syncStatus === 'RETRYABLE_ERROR';
  const isUnsent = hasServerRefused(photo) || (isWaiting && photo.retryCount === 0);
  if (!isUnsent) throw offlineError('PHOTO_CANCEL_RECONCILE');
  return refusedState('OFFLINE_CANCELLED');
}

function cancellationsOf(operations: readonly QueuedOperation[]): ItemChange[] {
  return operations.map(({ wire }) => ({
    id: wire.operationId,
    change: (item) => {
      if (isArchivedLegacy(item) || isArchivedCancelled(item)) return undefined;
      return { ...refusedState('OFFLINE_CANCELLED'), retryCount: countDoubtfulTries(item) };
    },
  }));
}

/** One that was tried may still arrive, unless the server has refused it. */
function countDoubtfulTries(item: QueuedOperation): number {
  if (hasServerRefused(item)) return 0;
  return item.syncStatus === 'SYNCING' ? brokenOffState(item).retryCount : item.retryCount;
}

/** Without the state before a deletion: a project that comes back must not bring a discarded operation with it. */
function refusedState(lastError: string): OperationPatch {
  return { syncStatus: 'REJECTED', lastError, blockedByDeletion: undefined };
}
