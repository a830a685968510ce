import { QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryFamily, queryKeys } from '../../core/api/queryKeys.ts';
import { createQueryCache } from './createQueryCache.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['a lost answer', new ApiError(0, 'NETWORK_ERROR'), 2],
  ['a server error', new ApiError(503, 'SERVER_ERROR'), 2],
  ['a refused input', new ApiError(400, 'VALIDATION'), 2],
  ['a missing record', new ApiError(404, 'NOT_FOUND'), 1],
  ['a rate limit', new ApiError(429, 'RATE_LIMITED'), 1],
])('retries a query once after %s, unless the status is final', async (_, failure, times) => {
  const ask = vi.fn().mockRejectedValue(failure);
  new QueryObserver(createQueryCache(), { queryKey: queryFamily('kvz'), queryFn: ask }).subscribe(() => {});
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledTimes(times);
});

test('refetches the remaining work once after a series of writes, if a user is signed in', async () => {
  const cache = createQueryCache();
  const readRemainingWork = vi.fn().mockResolvedValue([]);
  new QueryObserver(cache, {
    queryKey: queryFamily('remaining-work', 'p'),
    queryFn: readRemainingWork,
  }).subscribe(() => {});
  await vi.runOnlyPendingTimersAsync();
  const write = () =>
    cache
      .getMutationCache()
      .build(cache, { mutationFn: async () => 'written' })
      .execute(undefined);

  await write();
  await vi.advanceTimersByTimeAsync(1000);
  expect(readRemainingWork).toHaveBeenCalledTimes(1);

  cache.setQueryData(queryKeys.session(), { user: {} });
  for (let count = 0; count < 3; count += 1) {
    await write();
    await vi.advanceTimersByTimeAsync(150);
  }
  expect(readRemainingWork).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(250);
  expect(readRemainingWork).toHaveBeenCalledTimes(2);
});

test('forgets the input of a write soon after the answer', async () => {
  const cache = createQueryCache();
  const writes = cache.getMutationCache();
  await writes.build(cache, { mutationFn: async (_: string) => 'saved' }).execute('a password');
  await vi.advanceTimersByTimeAsync(1000);
  expect(writes.getAll()).toEqual([]);
});
