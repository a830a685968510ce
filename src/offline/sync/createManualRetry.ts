import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type {
  OfflineClock,
  QueuedOperation,
  QueueOperations,
  SyncOperations,
  VaultSession,
} from '../offlineTypes.ts';
import type { PackageRenewal } from '../packages/createPackageRenewal.ts';
import { isArchivedCancelled } from '../queue/classifyOperation.ts';
import { deliveredState, type OperationQueue } from '../queue/createOperationQueue.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { classifyAnswer } from './classifyAnswer.ts';
import type { HoldSyncLease, SyncLease } from './createSyncLease.ts';
import { retryState } from './retryState.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly renewal: PackageRenewal;
  readonly serverSession: ServerSession;
  readonly holdSyncLease: HoldSyncLease;
  readonly clock: OfflineClock;
}

type ManualRetry = Pick<QueueOperations, 'retryQueuedOperation'> &
  Pick<SyncOperations, 'markOperationRetryable' | 'replayStaleChecklists'>;

/** Gives refused operations another chance when a person asks for it. */
export function createManualRetry(surroundings: Surroundings): ManualRetry {
  const { access, queue, renewal, serverSession, holdSyncLease, clock } = surroundings;

  async function retryQueuedOperation(operationId: string, projectId: string): Promise<void> {
    const session = access.requireVault();
    await serverSession.verify(session);
    await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}`);
    access.assertVaultKey(session);
    const fresh = { syncStatus: 'PENDING', lastError: null, retryCount: 0, nextRetryAt: 0 } as const;
    // On a weak line somebody may have discarded it meanwhile.
    const change = (item: QueuedOperation) =>
      isArchivedCancelled(item) ? undefined : { ...fresh, blockedByDeletion: undefined };
    await queue.change(session, [{ id: operationId, change }]);
  }

  async function replayStaleChecklists(projectId: string) {
    const session = access.requireVault();
    return await holdSyncLease(session, async (lease) => {
      await renewal.refreshPackage(projectId);
      access.assertVaultKey(session);
      const stale = (await queue.list(session)).filter((item) => isStaleChecklist(item, projectId));
      const acknowledged: string[] = [];
      for (const item of stale) {
        if (await replay(session, lease, item)) acknowledged.push(item.wire.operationId);
      }
      if (acknowledged.length > 0) await renewal.refreshPackage(projectId);
      return { acknowledged };
    });
  }

  /** True when the server takes the tick after all. */
  async function replay(session: VaultSession, lease: SyncLease, item: QueuedOperation): Promise<boolean> {
    const { operationId, projectId } = item.wire;
    await lease.renew();
    access.assertVaultKey(session);
    // It may have been discarded while the ones before it were under way.
    const stored = (await queue.readAll(session)).get(operationId)?.value;
    if (!stored || !isStaleChecklist(stored, projectId)) return false;
    try {
      const answer = await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}/offline/replay`, {
        method: 'POST',
        body: JSON.stringify(item.wire),
      });
      const outcome = classifyAnswer(item, { status: 200, result: answer });
      if (outcome.type !== 'CONFIRMED' || outcome.result.status !== 'SYNCED') return false;
      await queue.change(session, [{ id: operationId, change: () => deliveredState(outcome.result) }]);
      return true;
    } catch (error) {
      if (error instanceof ApiError && error.status === 409) return false;
      throw error;
    }
  }

  return {
    retryQueuedOperation,
    replayStaleChecklists,
    markOperationRetryable: async ({ wire }, code, earliestAt) => {
      const change = (item: QueuedOperation) => retryState(item, code, clock.now(), earliestAt);
      await queue.change(access.requireVault(), [{ id: wire.operationId, change }]);
    },
  };
}

function isStaleChecklist({ wire, syncStatus, lastError }: QueuedOperation, projectId: string): boolean {
  return (
    wire.projectId === projectId &&
    wire.operationType === 'MUFFE_CHECKLIST' &&
    syncStatus === 'CONFLICT' &&
    lastError === 'STALE_WRITE'
  );
}
