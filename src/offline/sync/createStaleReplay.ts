import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { isOfflineError } from '../offlineError.ts';
import type { QueuedOperation, ServerResult, SyncOperations, VaultSession } from '../offlineTypes.ts';
import type { PackageRenewal } from '../packages/createPackageRenewal.ts';
import { findStoredValues } from '../packages/findStoredValues.ts';
import { readPackage } from '../packages/readPackage.ts';
import { classifyOperation, isArchivedCancelled } from '../queue/classifyOperation.ts';
import { asDelivered, deliveredState, type OperationQueue } from '../queue/createOperationQueue.ts';
import { isRefused } from '../queue/findRefusedChains.ts';
import { listDiscardedWith } from '../queue/listDiscardedWith.ts';
import { isSuperseded } from '../queue/listSuperseded.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { classifyAnswer, isProjectDeleted } from './classifyAnswer.ts';
import { endsRun } from './createRunProjects.ts';
import type { HoldSyncLease, SyncLease } from './createSyncLease.ts';

interface Dependencies {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly renewal: PackageRenewal;
  readonly serverSession: ServerSession;
  readonly holdSyncLease: HoldSyncLease;
}

interface Replayed {
  /** The operations that the server has accepted. */
  readonly taken: readonly QueuedOperation[];
  /** The first error that concerned a single item. */
  readonly failure?: unknown;
}

export interface StaleReplay extends Pick<SyncOperations, 'replayStaleChecklists'> {
  /** Projects whose replay is still pending, because the lease was held when the user asked for it. */
  readonly listAsked: () => readonly string[];
  /** Replays the project's stale checklist items. Only throws errors that concern the whole project or run. */
  readonly replayStale: (session: VaultSession, lease: SyncLease, projectId: string) => Promise<Replayed>;
}

/**
 * The result for a refused operation whose values the server already has. The server doesn't know the operation, so
 * no later one may depend on it: with the earliest possible time, all data counts as containing it.
 */
const TAKEN_FROM_OTHERS: ServerResult = {
  applied: true,
  appliedAt: new Date(0).toISOString(),
  resolution: 'ALREADY_SATISFIED',
};

/** Resends checklist items of closures that were refused as stale, since the server may accept them by now. */
export function createStaleReplay(dependencies: Dependencies): StaleReplay {
  const { access, queue, renewal, serverSession, holdSyncLease } = dependencies;
  const asked = new Set<string>();
  access.subscribe({ onLock: () => asked.clear() });

  async function replayStaleChecklists(projectId: string) {
    const session = access.requireVault();
    const present = await renewal.refreshPackage(projectId);
    access.assertVaultKey(session);
    await confirmPresent(session, present);
    try {
      const { taken, failure } = await holdSyncLease(session, (lease) =>
        replayStale(session, lease, projectId),
      );
      if (taken.length > 0) await renewal.refreshPackage(projectId);
      if (failure !== undefined) throw failure;
      return { acknowledged: taken.map(({ wire }) => wire.operationId) };
    } catch (failure) {
      if (!isOfflineError(failure, 'OFFLINE_SYNC_BUSY')) throw failure;
      // A run holds the lease, perhaps for half an hour of photo uploads. This window's current or next run
      // performs the replay.
      asked.add(projectId);
      return { acknowledged: [] };
    }
  }

  /**
   * Confirms refused operations that need no decision any more, because the server already has all their values.
   */
  async function confirmPresent(session: VaultSession, present: OfflinePackage): Promise<void> {
    const operations = await queue.list(session);
    const isPresent = (entry: QueuedOperation) =>
      isSuperseded(entry, [entry], (wire) => findStoredValues(present, wire));
    const chains = operations
      .filter(({ wire }) => wire.projectId === present.project.id)
      .filter((operation) => isRefused(operation) && !classifyOperation(operation).isArchived)
      .map((refused) => [refused, ...listDiscardedWith(operations, refused)])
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

  async function replayStale(session: VaultSession, lease: SyncLease, projectId: string): Promise<Replayed> {
    // A failed replay isn't repeated automatically: if it always failed, no run would get to the other entries.
    asked.delete(projectId);
    const taken: QueuedOperation[] = [];
    let failure: unknown;
    const operations = await queue.list(session);
    for (const operation of operations.filter((each) => isStaleChecklist(each, projectId))) {
      // The user has entered a newer value since, and decides about both on the refused item's card in the queue.
      if (listDiscardedWith(operations, operation).length > 0) continue;
      try {
        const delivered = await replay(session, lease, operation);
        if (delivered) taken.push(delivered);
      } catch (error) {
        if (endsRun(error) || isProjectDeleted(error)) throw error;
        failure ??= error;
      }
    }
    return { taken, failure };
  }

  /** Returns the operation as delivered if the server accepts it now. */
  async function replay(
    session: VaultSession,
    lease: SyncLease,
    operation: QueuedOperation,
  ): Promise<QueuedOperation | undefined> {
    const { operationId, projectId } = operation.wire;
    await lease.renew();
    access.assertVaultKey(session);
    // The operation may have been discarded while the previous ones were in flight.
    const stored = (await queue.readAll(session)).get(operationId)?.value;
    if (!stored || !isStaleChecklist(stored, projectId)) return undefined;
    try {
      const answer = await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}/offline/replay`, {
        method: 'POST',
        body: JSON.stringify(operation.wire),
      });
      const outcome = classifyAnswer(operation, { status: 200, result: answer });
      if (outcome.type !== 'CONFIRMED' || outcome.result.status !== 'SYNCED') return undefined;
      const appliedAt = outcome.result.appliedAt ?? (await askForTime(operation.wire));
      const result = { ...outcome.result, appliedAt };
      await queue.change(session, [{ id: operationId, change: () => deliveredState(result) }]);
      return asDelivered(operation, result);
    } catch (error) {
      // Still stale, or the closure has been deleted.
      if (error instanceof ApiError && [404, 409].includes(error.status)) return undefined;
      throw error;
    }
  }

  /**
   * The server needn't say when it applied a replayed item. The device's clock can't tell whether a copy of the
   * project contains the item, so this returns the issue time of data requested since.
   */
  async function askForTime({ projectId, objectId }: OperationWire): Promise<string> {
    const path = apiPath`/projects/${projectId}/offline/package?ids=${objectId}`;
    return readPackage(projectId, await serverSession.fetchWithTimeout(path)).issuedAt;
  }

  return { replayStaleChecklists, replayStale, listAsked: () => [...asked] };
}

type Chain = readonly QueuedOperation[];

/**
 * Drops chains that depend on undelivered operations outside all chains: these operations would still overwrite the
 * chains' values.
 */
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
