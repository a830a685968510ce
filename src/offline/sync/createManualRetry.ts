import { apiPath } from '../../core/api/apiPath.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type { OfflineClock, QueuedOperation, QueueOperations, SyncOperations } from '../offlineTypes.ts';
import { isArchivedCancelled } from '../queue/classifyOperation.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { adaptToRefusal } from './adaptToRefusal.ts';
import { retryState } from './retryState.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly serverSession: ServerSession;
  readonly clock: OfflineClock;
}

type ManualRetry = Pick<QueueOperations, 'retryQueuedOperation'> &
  Pick<SyncOperations, 'markOperationRetryable'>;

/** Gives refused operations another chance when a person asks for it. */
export function createManualRetry(surroundings: Surroundings): ManualRetry {
  const { access, queue, serverSession, clock } = surroundings;

  async function retryQueuedOperation(operationId: string, projectId: string): Promise<void> {
    const session = access.requireVault();
    await serverSession.verify(session);
    await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}`);
    access.assertVaultKey(session);
    const fresh = { syncStatus: 'PENDING', lastError: null, retryCount: 0, nextRetryAt: 0 } as const;
    // On a weak line somebody may have discarded it meanwhile.
    const change = (item: QueuedOperation) =>
      isArchivedCancelled(item)
        ? undefined
        : { ...fresh, blockedByDeletion: undefined, ...adaptToRefusal(item) };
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
