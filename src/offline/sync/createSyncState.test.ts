import { expect, test } from 'vitest';
import { createSyncState } from './createSyncState.ts';

test('a rate limit stays within its bounds and doesn’t depend on the device’s clock', () => {
  const { clock, state } = start();
  state.applyRateLimit(5_000);
  expect(state.getRateLimitUntil() - clock.time).toBe(15_000);
  state.applyRateLimit(700_000);
  state.applyRateLimit();
  expect(state.getRateLimitUntil() - clock.time).toBe(600_000);
  clock.time -= 86_400_000;
  expect(state.getRateLimitUntil() - clock.time).toBe(600_000);
  clock.passed += 600_000;
  expect(state.isRateLimited()).toBe(false);
});

test('the backoff doubles with each failure, up to a minute, until the server answers', () => {
  const { clock, state } = start();
  const fail = () => {
    state.applyBackoff('NETWORK_ERROR');
    const pause = state.getSyncAllowedAt() - clock.time;
    clock.passed += pause;
    return pause / 1000;
  };
  expect(Array.from({ length: 7 }, fail)).toEqual([4, 8, 16, 32, 60, 60, 60]);
  state.markServerReachable();
  expect(state.getSyncState()).toMatchObject({ server: true, error: null, retryAfterAt: 0 });
  expect(fail()).toBe(4);
});

function start() {
  const clock = { time: 1_700_000_000_000, passed: 0 };
  const state = createSyncState(
    { now: () => clock.time, monotonic: () => clock.passed, startTimer: () => () => {} },
    () => {},
  );
  return { clock, state };
}
