import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { REQUEST_TIMEOUT_MS } from '../core/api/requestTimeout.ts';
import { workSummaryQuery } from './useWorkSummary.ts';

it('fetches the work summaries of all projects even if the first requests are never answered', async () => {
  vi.useFakeTimers();
  const asked: string[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation((url, init) => {
    asked.push(String(url));
    return new Promise((_, reject) => init?.signal?.addEventListener('abort', reject));
  });
  const cache = new QueryClient();
  const projects = ['a', 'b', 'c', 'd'];
  const reading = Promise.allSettled(projects.map((id) => cache.fetchQuery(workSummaryQuery(id))));
  await vi.advanceTimersByTimeAsync(2 * REQUEST_TIMEOUT_MS);
  vi.useRealTimers();
  const readings = await reading;
  expect(asked).toHaveLength(4);
  expect(readings.map(({ status }) => status)).toEqual(projects.map(() => 'rejected'));
});
