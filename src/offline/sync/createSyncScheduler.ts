import { listenTo } from '../../core/platform/listenTo.ts';
import type { OfflineWindow, QueuedOperation, VaultSession } from '../offlineTypes.ts';
import { AUTOMATIC_TRIES, classifyOperation, isParked } from '../queue/classifyOperation.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import { startRepeating } from '../startRepeating.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import type { SyncRun } from './createSyncRun.ts';
import type { SyncStateStore } from './createSyncState.ts';

const DEBOUNCE_MS = 250;
const INTERVAL_MS = 15_000;
const NEW_TRY_MS = 3_600_000;
const TRIGGERS = ['online', 'focus', 'pageshow', 'nrv:offline-queue-updated', 'visibilitychange'];

interface Dependencies {
  readonly window: Pick<OfflineWindow, 'events' | 'isOnline' | 'isVisible' | 'clock'>;
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly state: SyncStateStore;
  readonly syncRun: SyncRun;
}

/** Starts sync runs automatically until each caller has called its stop function. Calling one twice counts once. */
export function createSyncScheduler(dependencies: Dependencies): () => () => void {
  const { window, access, queue, state, syncRun } = dependencies;
  const { events, isOnline, isVisible, clock } = window;
  let users = 0;
  let stop: (() => void) | undefined;
  let lastProjectCheck = Number.NEGATIVE_INFINITY;
  // When operations that were given up last got a new attempt, and in which vault session. Uses both clocks: one
  // may stop while the device sleeps, the other can be changed.
  let triedAnew:
    | { readonly session?: VaultSession; readonly at: number; readonly timeOfDay: number }
    | undefined;

  function startSyncScheduler(): () => void {
    users += 1;
    stop ??= install();
    let isInUse = true;
    return () => {
      if (!isInUse) return;
      isInUse = false;
      users -= 1;
      if (users > 0) return;
      stop?.();
      stop = undefined;
    };
  }

  function install(): () => void {
    let stopTimer = () => {};
    let isStopped = false;
    const trigger = () => {
      if (isStopped) return;
      stopTimer();
      stopTimer = clock.startTimer(DEBOUNCE_MS, () => {
        check(trigger).catch(() => {}); // The next check reads the queue again.
      });
    };
    const hear = ({ type }: Event) => {
      if (type === 'online') triedAnew = undefined;
      if (type !== 'visibilitychange' || isVisible()) trigger();
    };
    const stopListening = listenTo(events, TRIGGERS, hear);
    const stopRepeating = startRepeating(clock, INTERVAL_MS, trigger);
    trigger();
    return () => {
      isStopped = true;
      stopListening();
      stopRepeating();
      stopTimer();
    };
  }

  async function check(trigger: () => void): Promise<void> {
    const running = syncRun.getRunning();
    if (running) {
      // Operations queued during the run shouldn't wait for the next interval.
      await running;
      trigger();
      return;
    }
    if (!access.isVaultOpen() || !isOnline() || state.isRateLimited() || state.isBackingOff()) return;
    const session = access.requireVault();
    if (!(await storeUnlessFull(() => giveNewTries(session)))) {
      // On a full disk the new attempt can't be stored, so force a run: delivered photos free up space.
      await syncRun.runSync(true);
      return;
    }
    const operations = await queue.list(session);
    const isProjectCheckDue = operations.some(isParked) && clock.monotonic() - lastProjectCheck > INTERVAL_MS;
    if (isProjectCheckDue) lastProjectCheck = clock.monotonic();
    if (isProjectCheckDue || syncRun.isWorkWaiting(operations)) await syncRun.runSync();
  }

  /**
   * Allows one more attempt for operations that were given up: when the vault is opened, when the network returns,
   * and every hour. So users needn't retry anything after an outage.
   */
  async function giveNewTries(session: VaultSession): Promise<void> {
    const isRecent =
      triedAnew?.session === session &&
      clock.monotonic() - triedAnew.at < NEW_TRY_MS &&
      clock.now() - triedAnew.timeOfDay < NEW_TRY_MS;
    if (isRecent) return;
    triedAnew = { session, at: clock.monotonic(), timeOfDay: clock.now() };
    const givenUp = (await queue.list(session)).filter(isGivenUp);
    await queue.change(
      session,
      givenUp.map(({ wire }) => ({ id: wire.operationId, change: giveNewTry })),
    );
  }

  return startSyncScheduler;
}

/** Whether automatic runs have given up on the operation. An interrupted attempt can reset it to "PENDING". */
function isGivenUp(operation: QueuedOperation): boolean {
  return classifyOperation(operation).isPendingSync && operation.retryCount >= AUTOMATIC_TRIES;
}

function giveNewTry(operation: QueuedOperation) {
  return isGivenUp(operation) ? { retryCount: AUTOMATIC_TRIES - 1, nextRetryAt: 0 } : undefined;
}
