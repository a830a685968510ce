import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { isServerAway } from '../../core/api/isServerAway.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { isOfflineError } from '../offlineError.ts';
import type { QueuedOperation, SyncOperations, VaultSession } from '../offlineTypes.ts';
import type { PackageRenewal } from '../packages/createPackageRenewal.ts';
import { asDelivered, deliveredState, type OperationQueue } from '../queue/createOperationQueue.ts';
import { listGoingAlong } from '../queue/listGoingAlong.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { classifyAnswer } from './classifyAnswer.ts';
import type { HoldSyncLease, SyncLease } from './createSyncLease.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly renewal: PackageRenewal;
  readonly serverSession: ServerSession;
  readonly holdSyncLease: HoldSyncLease;
}

export interface StaleReplay extends Pick<SyncOperations, 'replayStaleChecklists'> {
  /** Projects whose ticks have to wait for whoever holds the lease. */
  readonly listAsked: () => readonly string[];
  /** Offers the project's stale ticks to the server again, and gives those that it took. */
  readonly replayStale: (
    session: VaultSession,
    lease: SyncLease,
    projectId: string,
  ) => Promise<readonly QueuedOperation[]>;
}

/** Ticks of a closure that were refused as stale may be right after all: the server judges them by its current state. */
export function createStaleReplay(surroundings: Surroundings): StaleReplay {
  const { access, queue, renewal, serverSession, holdSyncLease } = surroundings;
  const asked = new Set<string>();
  access.subscribe({ onLock: () => asked.clear() });

  async function replayStaleChecklists(projectId: string) {
    const session = access.requireVault();
    await renewal.refreshPackage(projectId);
    access.assertVaultKey(session);
    try {
      const taken = await holdSyncLease(session, (lease) => replayStale(session, lease, projectId));
      if (taken.length > 0) await renewal.refreshPackage(projectId);
      return { acknowledged: taken.map(({ wire }) => wire.operationId) };
    } catch (failure) {
      if (!isOfflineError(failure, 'OFFLINE_SYNC_BUSY')) throw failure;
      // Photos can take half an hour. The run does it between two of them.
      asked.add(projectId);
      return { acknowledged: [] };
    }
  }

  async function replayStale(
    session: VaultSession,
    lease: SyncLease,
    projectId: string,
  ): Promise<readonly QueuedOperation[]> {
    asked.delete(projectId);
    const taken: QueuedOperation[] = [];
    try {
      const operations = await queue.list(session);
      for (const operation of operations.filter((each) => isStaleChecklist(each, projectId))) {
        // Its user has said something else since, which waits on the same card.
        if (listGoingAlong(operations, operation).length > 0) continue;
        const delivered = await replay(session, lease, operation);
        if (delivered) taken.push(delivered);
      }
    } catch (failure) {
      if (isServerAway(failure) && access.isCurrent(session)) asked.add(projectId);
      throw failure;
    }
    return taken;
  }

  /** Gives the tick as delivered when the server takes it after all. */
  async function replay(
    session: VaultSession,
    lease: SyncLease,
    operation: QueuedOperation,
  ): Promise<QueuedOperation | undefined> {
    const { operationId, projectId } = operation.wire;
    await lease.renew();
    access.assertVaultKey(session);
    // It may have been discarded while the ones before it were under way.
    const stored = (await queue.readAll(session)).get(operationId)?.value;
    if (!stored || !isStaleChecklist(stored, projectId)) return undefined;
    try {
      const answer = await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}/offline/replay`, {
        method: 'POST',
        body: JSON.stringify(operation.wire),
      });
      const outcome = classifyAnswer(operation, { status: 200, result: answer });
      if (outcome.type !== 'CONFIRMED' || outcome.result.status !== 'SYNCED') return undefined;
      await queue.change(session, [{ id: operationId, change: () => deliveredState(outcome.result) }]);
      return asDelivered(operation, outcome.result);
    } catch (error) {
      if (error instanceof ApiError && error.status === 409) return undefined;
      throw error;
    }
  }

  return { replayStaleChecklists, replayStale, listAsked: () => [...asked] };
}

function isStaleChecklist({ wire, syncStatus, lastError }: QueuedOperation, projectId: string): boolean {
  return (
    wire.projectId === projectId &&
    wire.operationType === 'MUFFE_CHECKLIST' &&
    syncStatus === 'CONFLICT' &&
    lastError === 'STALE_WRITE'
  );
}
