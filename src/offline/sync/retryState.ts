import type { OperationPatch, QueuedOperation } from '../offlineTypes.ts';

/** Upper limit of a retry delay, with some margin: rate limits last up to 10 minutes, the backoff about one. */
export const LONGEST_RETRY_WAIT_MS = 11 * 60_000;

/** The state after an interrupted delivery. Counts as an attempt: the server may have applied the operation. */
export function brokenOffState({ retryCount }: Pick<QueuedOperation, 'retryCount'>) {
  return { syncStatus: 'PENDING', retryCount: Math.max(1, retryCount) } as const;
}

/** The state after a temporary failure. The delay doubles with each attempt, up to a minute. */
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
