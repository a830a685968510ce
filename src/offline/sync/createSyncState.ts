import type { OfflineClock, SyncOperations, SyncState } from '../offlineTypes.ts';

const RATE_LIMIT = { shortest: 15_000, longest: 600_000, usual: 30_000 };
const BACKOFF = { first: 2_000, longest: 60_000, mostDoublings: 6 };

export interface SyncStateStore
  extends Pick<
    SyncOperations,
    | 'getSyncState'
    | 'getRateLimitUntil'
    | 'getSyncAllowedAt'
    | 'applyRateLimit'
    | 'applyBackoff'
    | 'markServerUnreachable'
    | 'markServerReachable'
  > {
  readonly isRateLimited: () => boolean;
  readonly isBackingOff: () => boolean;
  /** With `quietly`, dispatches no event, since a later change will. */
  readonly update: (change: Partial<SyncState>, quietly?: 'quietly') => void;
  /** The server has just answered for this user: clears errors and backoff. */
  readonly confirmServer: () => void;
}

/** This window's connection to the server, and until when it must not send requests. */
export function createSyncState(clock: OfflineClock, raiseChange: () => void): SyncStateStore {
  let state: SyncState = { server: false, syncing: false, error: null, lastSyncedCount: 0, retryAfterAt: 0 };
  // Monotonic times, so that changes of the device's clock don't affect the delays.
  let rateLimitEnd = 0;
  let backoffEnd = 0;
  let doublings = 0;

  function update(change: Partial<SyncState>, quietly?: 'quietly'): void {
    state = { ...state, ...change };
    if (!quietly) raiseChange();
  }

  function toTimeOfDay(end: number): number {
    const left = end - clock.monotonic();
    return left > 0 ? clock.now() + left : 0;
  }

  function getSyncAllowedAt(): number {
    return toTimeOfDay(Math.max(rateLimitEnd, backoffEnd));
  }

  function applyRateLimit(milliseconds = RATE_LIMIT.usual): void {
    const pause = Math.min(RATE_LIMIT.longest, Math.max(RATE_LIMIT.shortest, milliseconds));
    rateLimitEnd = Math.max(rateLimitEnd, clock.monotonic() + pause);
    update({ server: false, error: 'RATE_LIMITED', retryAfterAt: toTimeOfDay(rateLimitEnd) });
  }

  function applyBackoff(code = 'SERVER_ERROR'): void {
    doublings = Math.min(doublings + 1, BACKOFF.mostDoublings);
    const pause = Math.min(BACKOFF.longest, BACKOFF.first * 2 ** doublings);
    backoffEnd = Math.max(backoffEnd, clock.monotonic() + pause);
    update({ server: false, error: code, retryAfterAt: getSyncAllowedAt() });
  }

  function endBackoff(): void {
    doublings = 0;
    backoffEnd = 0;
  }

  return {
    getSyncState: () => state,
    update,
    isRateLimited: () => clock.monotonic() < rateLimitEnd,
    isBackingOff: () => clock.monotonic() < backoffEnd,
    getRateLimitUntil: () => toTimeOfDay(rateLimitEnd),
    getSyncAllowedAt,
    applyRateLimit,
    applyBackoff,
    markServerUnreachable: (code = 'NETWORK_ERROR') => update({ server: false, error: code }),
    markServerReachable: () => {
      endBackoff();
      const isClear = state.server && state.error === null && state.retryAfterAt === 0;
      if (!isClear) update({ server: true, error: null, retryAfterAt: 0 });
    },
    confirmServer: () => {
      endBackoff();
      update({ server: true, error: null, retryAfterAt: 0 });
    },
  };
}
