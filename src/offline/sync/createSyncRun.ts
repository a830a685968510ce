import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { madeOnUse } from '../../core/contracts/madeOnUse.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { isOfflineError, offlineError, syncErrorCode } from '../offlineError.ts';
import type { OfflineClock, PackageOperations, QueuedOperation, VaultSession } from '../offlineTypes.ts';
import type { PackageStore } from '../packages/createPackageStore.ts';
import { isParked } from '../queue/classifyOperation.ts';
import type { Cancelling } from '../queue/createCancelling.ts';
import type { SettleConflicts } from '../queue/createConflictSettling.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import { listWithdrawnPhotos } from '../queue/photoRemovals.ts';
import { summarizeQueue } from '../queue/summarizeQueue.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { isProjectDeleted, isSessionFault } from './classifyAnswer.ts';
import type { DeliveryRenewal } from './createDeliveryRenewal.ts';
import type { CheckDrums } from './createDrumCheck.ts';
import type { ProjectMarks } from './createProjectMarks.ts';
import type { StaleReplay } from './createStaleReplay.ts';
import type { HoldSyncLease, SyncLease } from './createSyncLease.ts';
import type { SyncStateStore } from './createSyncState.ts';
import type { RunProgress } from './runProgress.ts';
import { isPhoto, selectSyncBatch } from './selectSyncBatch.ts';

const MOST_PASSES = 250;
/** The news of one delivery can make more deliverable; what is left then waits for the next run. */
const MOST_ROUNDS = 5;
const MOST_STATUS_IDS = 1000;
/** From so many on delivered operations are cleared away, long before they fill the queue's places. */
const TIDY_FROM = 1000;

const StatusAnswer = madeOnUse(() => z.object({ applied: z.array(z.string()) }));

export interface SyncRun {
  readonly runSync: (force?: boolean) => Promise<void>;
  /** The run under way in this window. */
  readonly getRunning: () => Promise<void> | undefined;
  /** Whether an automatic run would have something to do. */
  readonly isWorkWaiting: (operations: readonly QueuedOperation[]) => boolean;
}

interface Surroundings {
  readonly access: VaultAccess;
  readonly vault: Vault;
  readonly queue: OperationQueue;
  readonly packages: PackageStore;
  readonly marks: ProjectMarks;
  readonly renewInPassing: PackageOperations['renewInPassing'];
  readonly deliveryRenewal: DeliveryRenewal;
  readonly serverSession: ServerSession;
  readonly state: SyncStateStore;
  readonly deliverBatch: (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<void>;
  readonly deliverPhoto: (run: RunProgress, photo: QueuedOperation) => Promise<void>;
  readonly settleVersions: (session: VaultSession) => Promise<void>;
  readonly settleConflicts: SettleConflicts;
  readonly discardWithdrawnPhotos: Cancelling['discardWithdrawnPhotos'];
  readonly checkDrums: CheckDrums;
  readonly replay: StaleReplay;
  readonly holdSyncLease: HoldSyncLease;
  readonly isOnline: () => boolean;
  readonly clock: OfflineClock;
}

/** Delivers the queue. What happens on the server never fails a run: it ends in the queue and in the shared state. */
export function createSyncRun(surroundings: Surroundings): SyncRun {
  const { access, vault, queue, packages, marks, deliveryRenewal, serverSession, state } = surroundings;
  const { deliverBatch, deliverPhoto, settleVersions, discardWithdrawnPhotos, replay } = surroundings;
  const { settleConflicts, checkDrums, renewInPassing, holdSyncLease, isOnline, clock } = surroundings;
  let current: { isForced: boolean; readonly ending: Promise<void> } | undefined;
  // Somebody asked for a run while another window was delivering: the next run makes up for it.
  let hasMissedPress = false;

  async function runSync(force = false): Promise<void> {
    if (current) {
      // A press during an automatic run makes that one try everything.
      current.isForced ||= force;
      return;
    }
    const isForced = force || hasMissedPress;
    if (!mayStart(isForced)) return;
    let end = () => {};
    const ending = new Promise<void>((resolve) => {
      end = resolve;
    });
    const run = { isForced, ending };
    current = run;
    hasMissedPress = false;
    try {
      const session = access.requireVault();
      const operations = await queue.list(session);
      if (run.isForced || isWorkWaiting(operations) || operations.some(isParked)) {
        await synchronise(session, run);
      }
    } finally {
      current = undefined;
      end();
    }
  }

  function isWorkWaiting(operations: readonly QueuedOperation[]): boolean {
    const terms = { now: clock.now(), areMissingApplied: true };
    return (
      hasMissedPress ||
      selectSyncBatch(operations, terms).length > 0 ||
      operations.some(deliveryRenewal.isDue) ||
      replay.listAsked().length > 0 ||
      listWithdrawnPhotos(operations).length > 0
    );
  }

  function mayStart(force: boolean): boolean {
    if (!isOnline()) {
      state.update({ server: false, error: 'OFFLINE_NO_NETWORK', lastSyncedCount: 0 });
      return false;
    }
    if (state.isRateLimited()) {
      const retryAfterAt = state.getRateLimitUntil();
      if (force) state.update({ server: false, error: 'RATE_LIMITED', retryAfterAt, lastSyncedCount: 0 });
      return false;
    }
    return force || !state.isBackingOff();
  }

  async function synchronise(session: VaultSession, run: { readonly isForced: boolean }): Promise<void> {
    state.update({ syncing: true, error: null, lastSyncedCount: 0 });
    const delivered: RunProgress['delivered'] = new Map();
    try {
      await holdSyncLease(session, async (lease) => {
        const progress = startProgress(session, lease, delivered);
        await serverSession.verify(session);
        await checkProjects(progress);
        for (let round = 0; round < MOST_ROUNDS; round += 1) {
          const deliveredBefore = delivered.size;
          try {
            await deliverAll(progress, run);
          } finally {
            await storeConfirmations(progress);
          }
          await deliveryRenewal.renewPackages(progress, [...delivered.values()].slice(deliveredBefore));
          if (!(await settleConflicts(session, true))) break;
        }
        await finish(progress);
        if (progress.failure) state.update({ server: false, error: progress.failure }, 'quietly');
      });
    } catch (failure) {
      // That another window delivers the queue is no fault, nor that somebody else is at work by now.
      const isOvertaken = isOfflineError(failure, 'OFFLINE_SYNC_BUSY') || !access.isCurrent(session);
      if (isOvertaken) hasMissedPress = run.isForced;
      else noteFailure(failure);
    } finally {
      state.update({ syncing: false, lastSyncedCount: delivered.size });
    }
  }

  function startProgress(
    session: VaultSession,
    lease: SyncLease,
    delivered: RunProgress['delivered'],
  ): RunProgress {
    const progress: RunProgress = {
      session,
      lease,
      delivered,
      unstored: [],
      appliedIds: new Set(),
      reachable: new Set(),
      triedIds: new Set(),
      checkedIds: new Set(),
      holdsPhotos: false,
      isDiskFull: false,
      ask: async (path, init, { timeoutMs, isJustMarked } = {}) => {
        if (!isJustMarked) await lease.renew();
        // The browser may have frozen this window for minutes since then.
        while (lease.hasRunOut()) await lease.renew();
        access.assertVaultKey(session);
        const answering = serverSession.fetchWithTimeout(path, init, timeoutMs);
        await Promise.allSettled([answering, storeConfirmations(progress)]);
        access.assertVaultKey(session);
        return await answering;
      },
      checkProject: (projectId) => checkProject(progress, projectId),
      findApplied: (projectId, operationIds) => findApplied(progress, projectId, operationIds),
    };
    return progress;
  }

  async function storeConfirmations({ session, unstored }: RunProgress): Promise<void> {
    const changes = unstored.splice(0);
    if (changes.length > 0) await queue.change(session, changes, { isRepeatable: true });
  }

  async function checkProjects(progress: RunProgress): Promise<void> {
    const operations = await queue.list(progress.session);
    const concerned = operations.filter((item) => isToBeSent(item) || isParked(item));
    for (const projectId of new Set(concerned.map(({ wire }) => wire.projectId))) {
      await checkProject(progress, projectId);
    }
  }

  async function checkProject(progress: RunProgress, projectId: string): Promise<void> {
    await withProject(progress, projectId, async () => {
      const answer = await progress.ask(apiPath`/projects/${projectId}`);
      if (!isRecordOf(projectId, answer)) throw offlineError('OFFLINE_RESPONSE_INVALID');
      await markUnlessFull(progress, () => marks.restore(progress.session, projectId));
      progress.reachable.add(projectId);
      // While the project was out of reach, its data had to go.
      const stored = await packages.read(progress.session, projectId);
      if (stored?.revoked) renewInPassing(projectId, []);
    });
  }

  /** A failure that concerns one project leaves it out of this run; the others go on. */
  async function withProject(
    progress: RunProgress,
    projectId: string,
    step: () => Promise<void>,
  ): Promise<void> {
    try {
      await step();
    } catch (failure) {
      if (endsRun(failure)) throw failure;
      progress.reachable.delete(projectId);
      if (isProjectDeleted(failure)) {
        await markUnlessFull(progress, () => marks.markDeleted(progress.session, projectId));
      } else if (await serverSession.confirmsLostAccess(progress.session, failure)) {
        await markUnlessFull(progress, () => marks.markRevoked(progress.session, projectId));
      } else {
        progress.failure ??= syncErrorCode(failure);
      }
    }
  }

  /** A full disk keeps the project's work where it is, and the crew has to learn why. */
  async function markUnlessFull(progress: RunProgress, mark: () => Promise<void>): Promise<void> {
    if (!(await storeUnlessFull(mark))) progress.failure ??= 'OFFLINE_QUOTA';
  }

  async function deliverAll(progress: RunProgress, run: { readonly isForced: boolean }): Promise<void> {
    const askedIds = new Set<string>();
    for (let pass = 0; pass < MOST_PASSES || run.isForced; pass += 1) {
      if (state.isRateLimited()) return;
      await replayAsked(progress);
      await settleUncertainVersions(progress);
      const operations = (await queue.list(progress.session)).filter(
        ({ wire }) => !progress.delivered.has(wire.operationId),
      );
      await askForMissing(progress, operations, askedIds);
      const batch = selectSyncBatch(operations, {
        now: clock.now(),
        force: run.isForced,
        allowedProjects: progress.reachable,
        appliedIds: progress.appliedIds,
        isLeftOut: (operation) =>
          ((run.isForced || progress.isDiskFull) && progress.triedIds.has(operation.wire.operationId)) ||
          (progress.holdsPhotos && isPhoto(operation)),
      });
      const [first] = batch;
      if (!first) return;
      if (isPhoto(first)) {
        // Photos can take half an hour. For so long nobody should see what the server no longer has.
        await deliveryRenewal.renewPackages(progress);
        await deliverPhoto(progress, first);
      } else if (!(await checkDrums(progress, batch))) {
        await deliverBatch(progress, batch);
      }
    }
  }

  /** Somebody asked for it while this run, or another window's, was under way. */
  async function replayAsked(progress: RunProgress): Promise<void> {
    const { session, lease, delivered } = progress;
    for (const projectId of replay.listAsked()) {
      await withProject(progress, projectId, async () => {
        const taken = await replay.replayStale(session, lease, projectId);
        for (const wire of taken) delivered.set(wire.operationId, wire);
        await deliveryRenewal.renewPackages(progress, taken);
      });
    }
  }

  async function settleUncertainVersions(progress: RunProgress): Promise<void> {
    const operations = await queue.list(progress.session);
    if (!operations.some(({ shown, syncStatus }) => shown && syncStatus !== 'SYNCED')) return;
    await storeUnlessFull(async () => {
      await storeConfirmations(progress);
      await settleVersions(progress.session);
    });
  }

  /** Some operations wait for others that this device no longer has, or never had. */
  async function askForMissing(
    progress: RunProgress,
    operations: readonly QueuedOperation[],
    askedIds: Set<string>,
  ): Promise<void> {
    const known = new Set(operations.map(({ wire }) => wire.operationId));
    for (const projectId of [...progress.reachable]) {
      const missing = operations
        .filter((item) => isToBeSent(item) && item.wire.projectId === projectId)
        .flatMap(({ wire }) => wire.dependsOn)
        .filter((id) => !known.has(id) && !askedIds.has(id) && !progress.appliedIds.has(id));
      const operationIds = [...new Set(missing)];
      for (const id of operationIds) askedIds.add(id);
      await findApplied(progress, projectId, operationIds);
    }
  }

  /** Asks the server which of the operations it has applied. */
  async function findApplied(
    progress: RunProgress,
    projectId: string,
    operationIds: readonly string[],
  ): Promise<void> {
    await withProject(progress, projectId, async () => {
      for (let start = 0; start < operationIds.length; start += MOST_STATUS_IDS) {
        const slice = operationIds.slice(start, start + MOST_STATUS_IDS);
        const path = apiPath`/projects/${projectId}/offline/status`;
        const body = JSON.stringify({ operationIds: slice });
        const answer = tryAnswer(StatusAnswer, await progress.ask(path, { method: 'POST', body }));
        if (!answer.success) throw offlineError('OFFLINE_RESPONSE_INVALID', answer.error);
        for (const id of answer.data.applied) progress.appliedIds.add(id);
      }
    });
  }

  async function finish({ session }: RunProgress): Promise<void> {
    await storeUnlessFull(() => discardWithdrawnPhotos(session));
    const operations = await queue.list(session);
    if (summarizeQueue(operations).unfinished === 0) {
      const lastSuccessAt = new Date(clock.now()).toISOString();
      await storeUnlessFull(() => vault.writeValue(session, 'sync', 'status', { lastSuccessAt }));
    }
    await queue.purge(session, operations.length <= TIDY_FROM);
  }

  function noteFailure(failure: unknown): void {
    const code = syncErrorCode(failure);
    const { status = undefined, retryAfterMs = undefined } = failure instanceof ApiError ? failure : {};
    if (status === 429) {
      state.applyRateLimit(retryAfterMs);
    } else if (status === 0 || (status !== undefined && status >= 500)) {
      state.applyBackoff(code);
    } else {
      state.update({ server: false, error: code }, 'quietly');
      if (failure instanceof ApiError && locksVault(failure)) access.lockVault();
    }
  }

  return { runSync, getRunning: () => current?.ending, isWorkWaiting };
}

function isToBeSent({ syncStatus }: QueuedOperation): boolean {
  return !['SYNCED', 'REJECTED', 'CONFLICT'].includes(syncStatus);
}

function isRecordOf(projectId: string, answer: unknown): boolean {
  return typeof answer === 'object' && answer !== null && 'id' in answer && answer.id === projectId;
}

/** No answer, a pause, a lost sign-in, a lost lease or a closed vault concern more than one project. */
function endsRun(failure: unknown): boolean {
  if (failure instanceof ApiError) {
    return failure.status === 0 || failure.status === 429 || isSessionFault(failure);
  }
  return !isOfflineError(failure, 'OFFLINE_RESPONSE_INVALID');
}

/** An outdated CSRF token is no sign of somebody else; a gateway's refusal without a code is none either. */
function locksVault({ status, code, hasOwnCode }: ApiError): boolean {
  return status === 401 || (status === 403 && hasOwnCode && code !== 'CSRF_INVALID');
}
