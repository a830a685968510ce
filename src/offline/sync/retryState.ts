import type { OperationPatch, QueuedOperation } from '../offlineTypes.ts';

/** Rate limits last 10 minutes at most, and a failed delivery waits a minute more. */
export const LONGEST_RETRY_WAIT_MS = 11 * 60_000;

/** A delivery was broken off. It counts as a try, since the server may have applied the operation. */
export function brokenOffState({ retryCount }: Pick<QueuedOperation, 'retryCount'>) {
  return { syncStatus: 'PENDING', retryCount: Math.max(1, retryCount) } as const;
}

/** A delivery failed for a reason that passes: the next try waits twice as long as the last, up to a minute. */
export function retryState(
  { retryCount }: Pick<QueuedOperation, 'retryCount'>,
  code: string,
  now: number,
  earliestAt = 0,
): OperationPatch {
  const count = retryCount + 1;
  const wait = Math.min(60_000, 1000 * 2 ** Math.min(count, 6)) + Math.floor(Math.random() * 250);
  return {
    syncStatus: 'RETRYABLE_ERROR',
    lastError: code,
    retryCount: count,
    nextRetryAt: Math.max(earliestAt, now + wait),
  };
}
