import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { afterEach, expect, it, vi } from 'vitest';
import { createBackoffPoll } from './polls.ts';
import { queryKeys } from './queryKeys.ts';

afterEach(() => {
  vi.useRealTimers();
});

it('polls with backoff while requests fail, and at the normal interval after a success', async () => {
  const pauses = await poll(['ok', 'fails', 'fails', 'fails', 'fails', 'fails', 'ok', 'fails', 'ok']);
  expect(pauses).toEqual([7, 14, 28, 56, 60, 60, 7, 14]);
});

it('polls once a minute while the page is hidden', async () => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  expect(await poll(['ok', 'fails', 'ok'])).toEqual([60, 60]);
});

/** Polls with requests that end as listed, and returns the seconds between them. */
async function poll(ends: readonly ('ok' | 'fails')[]): Promise<number[]> {
  vi.useFakeTimers();
  const times: number[] = [];
  const observer = new QueryObserver(new QueryClient(), {
    queryKey: queryKeys.reziz('pop', 'p'),
    queryFn: async () => {
      times.push(Date.now());
      if (ends[times.length - 1] === 'fails') throw new Error('away');
      return times.length;
    },
    retry: false,
    ...createBackoffPoll(),
  });
  const stop = observer.subscribe(() => undefined);
  while (times.length < ends.length) await vi.advanceTimersByTimeAsync(1000);
  stop();
  return times.slice(1).map((time, index) => (time - (times[index] ?? 0)) / 1000);
}
