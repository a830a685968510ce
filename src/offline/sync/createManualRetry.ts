import { apiPath } from '../../core/api/apiPath.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type {
  OfflineClock,
  QueuedOperation,
  QueueOperations,
  SyncOperations,
  VaultSession,
} from '../offlineTypes.ts';
import { isArchivedCancelled } from '../queue/classifyOperation.ts';
import { countDoubtfulTries } from '../queue/createCancelling.ts';
import type { Enqueuing } from '../queue/createEnqueuing.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import { listDiscardedWith } from '../queue/listDiscardedWith.ts';
import type { PhotoStorage } from '../vault/createPhotoStorage.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { adaptToRefusal } from './adaptToRefusal.ts';
import { retryState } from './retryState.ts';

interface Dependencies {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly enqueuing: Enqueuing;
  readonly photos: PhotoStorage;
  readonly serverSession: ServerSession;
  readonly clock: OfflineClock;
}

type ManualRetry = Pick<QueueOperations, 'retryQueuedOperation'> &
  Pick<SyncOperations, 'markOperationRetryable'>;

export function createManualRetry(dependencies: Dependencies): ManualRetry {
  const { access, queue, enqueuing, photos, serverSession, clock } = dependencies;

  async function retryQueuedOperation(operationId: string, projectId: string): Promise<void> {
    const session = access.requireVault();
    await serverSession.verify(session);
    await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}`);
    access.assertVaultKey(session);
    const refused = (await queue.readAll(session)).get(operationId)?.value;
    // The operation may have been discarded during the slow requests above.
    if (!refused || isArchivedCancelled(refused)) return;
    const wire = adaptToRefusal(refused);
    if (wire !== refused.wire) {
      await sendAdapted(session, wire);
      return;
    }
    const fresh = { syncStatus: 'PENDING', lastError: null, nextRetryAt: 0 } as const;
    const change = (operation: QueuedOperation) => {
      if (isArchivedCancelled(operation)) return undefined;
      // An operation that the server may already have must not count as never sent.
      const retryCount = Math.min(1, countDoubtfulTries(operation));
      return { ...fresh, retryCount, blockedByDeletion: undefined };
    };
    await queue.change(session, [{ id: operationId, change }]);
  }

  /** Uses a new operation id: the server may insist on the original content for the old one. */
  async function sendAdapted(session: VaultSession, adapted: OperationWire): Promise<void> {
    const { operationId, operationType } = adapted;
    const readImage = (isThumbnail: boolean) => photos.readPhotoData(operationId, isThumbnail);
    const isPhoto = operationType === 'PHOTO_UPLOAD';
    const attachment = isPhoto ? { data: await readImage(false), thumb: await readImage(true) } : undefined;
    const wire = { ...adapted, operationId: crypto.randomUUID() };
    await enqueuing.enqueueBuilt(session, (view) => {
      const refused = view.get(operationId);
      if (!refused || isArchivedCancelled(refused)) return undefined;
      const replaced = [refused, ...listDiscardedWith(view.list(), refused)];
      return { wire, effects: [], attachment, replaced };
    });
  }

  return {
    retryQueuedOperation,
    markOperationRetryable: async ({ wire }, code, earliestAt) => {
      const change = (operation: QueuedOperation) => retryState(operation, code, clock.now(), earliestAt);
      await queue.change(access.requireVault(), [{ id: wire.operationId, change }]);
    },
  };
}
