import { ApiError } from '../../core/api/ApiError.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { isOfflineError, syncErrorCode } from '../offlineError.ts';
import type { OfflineWindow, QueuedOperation, VaultSession } from '../offlineTypes.ts';
import { isParked } from '../queue/classifyOperation.ts';
import type { Cancelling } from '../queue/createCancelling.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import { summarizeQueue } from '../queue/summarizeQueue.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import type { DeliveryRenewal } from './createDeliveryRenewal.ts';
import type { RunProjects } from './createRunProjects.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { StaleReplay } from './createStaleReplay.ts';
import type { HoldSyncLease } from './createSyncLease.ts';
import type { SyncStateStore } from './createSyncState.ts';
import { type RunProgress, startProgress } from './runProgress.ts';
import { isPhoto, selectSyncBatch } from './selectSyncBatch.ts';

const MOST_PASSES = 250;
/** In larger queues, delivered operations are purged as soon as possible, not only once they are old. */
const TIDY_FROM = 1000;
/** The delay of automatic runs after the server has refused two in succession, although the session goes on. */
const REFUSAL_PAUSE_MS = 30_000;

export interface SyncRun {
  readonly runSync: (force?: boolean) => Promise<void>;
  /** Resolves when this window's current run has ended; undefined if there is none. */
  readonly getRunning: () => Promise<void> | undefined;
  /** Whether an automatic run would have anything to do. */
  readonly isWorkWaiting: (operations: readonly QueuedOperation[]) => boolean;
}

interface Dependencies {
  readonly window: Pick<OfflineWindow, 'events' | 'isOnline' | 'clock'>;
  readonly access: VaultAccess;
  readonly vault: Vault;
  readonly queue: OperationQueue;
  readonly serverSession: ServerSession;
  readonly state: SyncStateStore;
  readonly holdSyncLease: HoldSyncLease;
  readonly requests: RunRequests;
  readonly projects: RunProjects;
  readonly deliverBatch: (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<void>;
  readonly deliverPhoto: (run: RunProgress, photo: QueuedOperation) => Promise<void>;
  readonly renewal: DeliveryRenewal;
  readonly replay: StaleReplay;
  readonly discardWithdrawnPhotos: Cancelling['discardWithdrawnPhotos'];
}

/** Delivers the queue. Server errors never reject a run: they end up in the queue and in the sync state. */
export function createSyncRun(dependencies: Dependencies): SyncRun {
  const { window, access, vault, queue, serverSession, state, holdSyncLease } = dependencies;
  const { requests, projects, deliverBatch, deliverPhoto, renewal, replay } = dependencies;
  const { discardWithdrawnPhotos } = dependencies;
  const { events, isOnline, clock } = window;
  let current: { isForced: boolean; readonly ending: Promise<void> } | undefined;
  // The user asked for a run while another window, or a run of the previous user, was delivering. The next run is
  // therefore forced.
  let hasMissedPress = false;
  // Refused runs since the last complete one or the last sign-in, and when the latest of them was refused.
  let refusals = 0;
  let refusedAt = 0;
  events.addEventListener('nrv:work-cache-cleared', () => {
    refusals = 0;
  });

  async function runSync(force = false): Promise<void> {
    if (current) {
      // A manual request during an automatic run turns it into a forced run.
      current.isForced ||= force;
      return;
    }
    const isForced = force || hasMissedPress;
    if (!mayStart(isForced)) return;
    let end = () => {};
    const ending = new Promise<void>((resolve) => {
      end = resolve;
    });
    const press = { isForced, ending };
    current = press;
    hasMissedPress = false;
    try {
      const session = access.requireVault();
      const operations = await queue.list(session);
      if (press.isForced || isWorkWaiting(operations) || operations.some(isParked)) {
        await synchronise(session, press);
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
      operations.some(renewal.isDue) ||
      replay.listAsked().length > 0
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
    const isRefusedAgain = refusals > 1 && clock.monotonic() - refusedAt < REFUSAL_PAUSE_MS;
    return force || !(state.isBackingOff() || isRefusedAgain);
  }

  async function synchronise(session: VaultSession, press: { readonly isForced: boolean }): Promise<void> {
    state.update({ syncing: true, error: null, lastSyncedCount: 0 });
    const delivered: RunProgress['delivered'] = new Map();
    try {
      await holdSyncLease(session, async (lease) => {
        const run = startProgress(session, lease, delivered);
        await serverSession.verify(session);
        await projects.checkAll(run, await queue.list(session));
        try {
          await deliverAll(run, press);
        } finally {
          await requests.storeConfirmations(run);
        }
        await renewal.renewPackages(
          run,
          [...delivered.values()].map(({ wire }) => wire),
        );
        await finish(run);
        if (run.failure) state.update({ server: false, error: run.failure }, 'quietly');
      });
    } catch (failure) {
      // It is no error if another window is delivering the queue or another user has signed in.
      const isOvertaken = isOfflineError(failure, 'OFFLINE_SYNC_BUSY') || !access.isCurrent(session);
      if (isOvertaken) hasMissedPress = press.isForced;
      else noteFailure(failure);
    } finally {
      state.update({ syncing: false, lastSyncedCount: delivered.size });
    }
  }

  async function deliverAll(run: RunProgress, press: { readonly isForced: boolean }): Promise<void> {
    for (let pass = 0; pass < MOST_PASSES || press.isForced; pass += 1) {
      if (state.isRateLimited()) return;
      await replayAsked(run);
      const operations = (await queue.list(run.session)).map(
        (operation) => run.delivered.get(operation.wire.operationId) ?? operation,
      );
      await projects.findMissing(run, operations);
      const batch = selectSyncBatch(operations, {
        now: clock.now(),
        force: press.isForced,
        allowedProjects: run.reachable,
        appliedIds: run.appliedIds,
        isLeftOut: (operation) =>
          ((press.isForced || run.isDiskFull) && run.triedIds.has(operation.wire.operationId)) ||
          (run.isWithoutPhotos && isPhoto(operation)),
      });
      const [first] = batch;
      if (!first) return;
      if (isPhoto(first)) {
        // Photos can take half an hour to upload. Screens mustn't show outdated data for so long.
        await renewal.renewPackages(run);
        await deliverPhoto(run, first);
      } else {
        await deliverBatch(run, batch);
      }
    }
  }

  /** Performs the replays requested while this run, or another window's, was in progress. */
  async function replayAsked(run: RunProgress): Promise<void> {
    const { session, lease, delivered } = run;
    for (const projectId of replay.listAsked()) {
      await projects.within(run, projectId, async () => {
        const { taken, failure } = await replay.replayStale(session, lease, projectId);
        for (const operation of taken) delivered.set(operation.wire.operationId, operation);
        if (failure !== undefined) run.failure ??= syncErrorCode(failure);
        await renewal.renewPackages(
          run,
          taken.map(({ wire }) => wire),
        );
      });
    }
  }

  async function finish({ session }: RunProgress): Promise<void> {
    await storeUnlessFull(() => discardWithdrawnPhotos(session));
    const operations = await queue.list(session);
    if (summarizeQueue(operations).unfinished === 0) {
      const lastSuccessAt = new Date(clock.now()).toISOString();
      await storeUnlessFull(() => vault.writeValue(session, 'sync', 'status', { lastSuccessAt }));
    }
    await queue.purge(session, operations.length <= TIDY_FROM);
    refusals = 0;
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
      if (failure instanceof ApiError && locksVault(failure)) lockUntilChecked();
    }
  }

  /** Locks the vault. The session check that follows opens it again if the session goes on. */
  function lockUntilChecked(): void {
    refusals += 1;
    refusedAt = clock.monotonic();
    access.lockVault();
    events.dispatchEvent(new Event('nrv:session-change'));
  }

  return { runSync, getRunning: () => current?.ending, isWorkWaiting };
}

/**
 * Whether the session is lost or belongs to another user. An outdated CSRF token doesn't mean that, nor does a
 * gateway's refusal without a code.
 */
function locksVault({ status, code, hasOwnCode }: ApiError): boolean {
  return status === 401 || (status === 403 && hasOwnCode && code !== 'CSRF_INVALID');
}
