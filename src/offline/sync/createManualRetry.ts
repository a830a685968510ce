import { apiPath } from '../../core/api/apiPath.ts';
import { parseOperationWire } from '../../core/contracts/operations.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type {
  OfflineClock,
  OperationPatch,
  QueuedOperation,
  QueueOperations,
  ReplacingComment,
  SyncOperations,
} from '../offlineTypes.ts';
import { hasServerRefused, isArchivedCancelled } from '../queue/classifyOperation.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { adaptToRefusal } from './adaptToRefusal.ts';
import { retryState } from './retryState.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly serverSession: ServerSession;
  readonly events: EventTarget;
  readonly clock: OfflineClock;
}

type ManualRetry = Pick<QueueOperations, 'retryQueuedOperation' | 'keepAsComment'> &
  Pick<SyncOperations, 'markOperationRetryable'>;

const fresh = { syncStatus: 'PENDING', lastError: null, retryCount: 0, nextRetryAt: 0 } as const;

/** Gives refused operations another chance when a person asks for it. */
export function createManualRetry(surroundings: Surroundings): ManualRetry {
  const { access, queue, serverSession, events, clock } = surroundings;

  async function retryQueuedOperation(operationId: string, projectId: string): Promise<void> {
    const session = access.requireVault();
    await serverSession.verify(session);
    await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}`);
    access.assertVaultKey(session);
    // On a weak line somebody may have discarded it meanwhile.
    const change = (item: QueuedOperation) =>
      isArchivedCancelled(item)
        ? undefined
        : { ...fresh, blockedByDeletion: undefined, ...adaptToRefusal(item) };
    await queue.change(session, [{ id: operationId, change }]);
  }

  async function keepAsComment(operationId: string, { text, ...object }: ReplacingComment): Promise<void> {
    const change = (item: QueuedOperation): OperationPatch | undefined => {
      if (!hasServerRefused(item) || isArchivedCancelled(item)) return undefined;
      const wire = parseOperationWire({
        ...item.wire,
        ...object,
        operationType: 'COMMENT',
        payload: { text },
        baseVersion: 0,
        dependsOn: [],
      });
      return { ...fresh, wire, effects: [], cable: undefined, seen: undefined, awaitsRenewal: undefined };
    };
    await queue.change(access.requireVault(), [{ id: operationId, change }]);
    events.dispatchEvent(new Event('nrv:offline-queue-updated'));
  }

  return {
    retryQueuedOperation,
    keepAsComment,
    markOperationRetryable: async ({ wire }, code, earliestAt) => {
      const change = (item: QueuedOperation) => retryState(item, code, clock.now(), earliestAt);
      await queue.change(access.requireVault(), [{ id: wire.operationId, change }]);
    },
  };
}
