import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { isServerAway } from '../../core/api/isServerAway.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { isOfflineError } from '../offlineError.ts';
import type { QueuedOperation, ServerResult, SyncOperations, VaultSession } from '../offlineTypes.ts';
import type { PackageRenewal } from '../packages/createPackageRenewal.ts';
import { findStoredValues } from '../packages/findStoredValues.ts';
import { classifyOperation, isArchivedCancelled } from '../queue/classifyOperation.ts';
import { asDelivered, deliveredState, type OperationQueue } from '../queue/createOperationQueue.ts';
import { isRefused } from '../queue/findRefusedChains.ts';
import { listGoingAlong } from '../queue/listGoingAlong.ts';
import { isSaid } from '../queue/listSaidAnew.ts';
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

/** The server doesn't know such an entry, so that no later one may wait for it: it counts as older than all data. */
const TAKEN_FROM_OTHERS: ServerResult = {
  applied: true,
  appliedAt: new Date(0).toISOString(),
  resolution: 'ALREADY_SATISFIED',
};

/** Ticks of a closure that were refused as stale may be right after all: the server judges them by its current state. */
export function createStaleReplay(surroundings: Surroundings): StaleReplay {
  const { access, queue, renewal, serverSession, holdSyncLease } = surroundings;
  const asked = new Set<string>();
  access.subscribe({ onLock: () => asked.clear() });

  async function replayStaleChecklists(projectId: string) {
    const session = access.requireVault();
    const present = await renewal.refreshPackage(projectId);
    access.assertVaultKey(session);
    await confirmPresent(session, present);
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

  /** Refused entries about which there is nothing left to decide, since the server has all that they say. */
  async function confirmPresent(session: VaultSession, present: OfflinePackage): Promise<void> {
    const operations = await queue.list(session);
    const isPresent = (entry: QueuedOperation) =>
      isSaid(entry, [entry], (wire) => findStoredValues(present, wire));
    const chains = operations
      .filter(({ wire }) => wire.projectId === present.project.id)
      .filter((operation) => isRefused(operation) && !classifyOperation(operation).isArchived)
      .map((refused) => [refused, ...listGoingAlong(operations, refused)])
      .filter((chain) => chain.every(isPresent));
    const confirmed = dropDependent(chains, operations).flat();
    const ids = new Set(confirmed.map(({ wire }) => wire.operationId));
    const change = (entry: QueuedOperation) =>
      isArchivedCancelled(entry) ? undefined : deliveredState(TAKEN_FROM_OTHERS);
    await queue.change(
      session,
      [...ids].map((id) => ({ id, change })),
    );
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

type Chain = readonly QueuedOperation[];

/** Drops chains that depend on undelivered operations outside all chains: those would still overwrite their values. */
function dropDependent(chains: readonly Chain[], operations: readonly QueuedOperation[]): readonly Chain[] {
  const inChains = new Set(chains.flat());
  const undelivered = operations.filter((each) => each.syncStatus !== 'SYNCED' && !inChains.has(each));
  const awaited = new Set(undelivered.map(({ wire }) => wire.operationId));
  const independent = chains.filter(
    (chain) => !chain.some(({ wire }) => wire.dependsOn.some((id) => awaited.has(id))),
  );
  // A dropped chain is undelivered itself, and others may depend on it.
  return independent.length === chains.length ? chains : dropDependent(independent, operations);
}

function isStaleChecklist({ wire, syncStatus, lastError }: QueuedOperation, projectId: string): boolean {
  return (
    wire.projectId === projectId &&
    wire.operationType === 'MUFFE_CHECKLIST' &&
    syncStatus === 'CONFLICT' &&
    lastError === 'STALE_WRITE'
  );
}
