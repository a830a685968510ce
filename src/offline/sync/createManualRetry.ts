import { apiPath } from '../../core/api/apiPath.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type { OfflineClock, QueuedOperation, QueueOperations, SyncOperations } from '../offlineTypes.ts';
import { isArchivedCancelled } from '../queue/classifyOperation.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import type { QueueEntry } from '../queue/createQueueEntry.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { adaptToRefusal } from './adaptToRefusal.ts';
import { retryState } from './retryState.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly entry: QueueEntry;
  readonly serverSession: ServerSession;
  readonly clock: OfflineClock;
}

type ManualRetry = Pick<QueueOperations, 'retryQueuedOperation'> &
  Pick<SyncOperations, 'markOperationRetryable'>;

/** Gives refused operations another chance when a person asks for it. */
export function createManualRetry(surroundings: Surroundings): ManualRetry {
  const { access, queue, entry, serverSession, clock } = surroundings;

  async function retryQueuedOperation(operationId: string, projectId: string): Promise<void> {
    const session = access.requireVault();
    await serverSession.verify(session);
    await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}`);
    access.assertVaultKey(session);
    const refused = (await queue.readAll(session)).get(operationId)?.value;
    // On a weak line somebody may have discarded it meanwhile.
    if (!refused || isArchivedCancelled(refused)) return;
    const wire = adaptToRefusal(refused);
    if (wire.operationType === 'COMMENT' && wire !== refused.wire) {
      // The server may hold the id to what came under it first.
      const patch = { syncStatus: 'REJECTED', lastError: 'OFFLINE_REPLACED', retryCount: 0 } as const;
      const replaced = { operation: refused, patch };
      const anew = { ...wire, operationId: crypto.randomUUID() };
      await entry.enqueueBuilt(session, () => ({ wire: anew, effects: [], replaced }));
      return;
    }
    const fresh = { syncStatus: 'PENDING', lastError: null, retryCount: 0, nextRetryAt: 0 } as const;
    const change = (item: QueuedOperation) =>
      isArchivedCancelled(item) ? undefined : { ...fresh, blockedByDeletion: undefined, wire };
    await queue.change(session, [{ id: operationId, change }]);
  }

  return {
    retryQueuedOperation,
    markOperationRetryable: async ({ wire }, code, earliestAt) => {
      const change = (item: QueuedOperation) => retryState(item, code, clock.now(), earliestAt);
      await queue.change(access.requireVault(), [{ id: wire.operationId, change }]);
    },
  };
}
