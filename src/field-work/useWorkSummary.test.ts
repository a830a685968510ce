import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { workSummaryQuery } from './useWorkSummary.ts';

it('fetches the work summaries of all projects even if the first requests are never answered', async () => {
  const { timeout } = AbortSignal;
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => timeout(20));
  const asked: string[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation((url, init) => {
    asked.push(String(url));
    return new Promise((_, reject) => init?.signal?.addEventListener('abort', reject));
  });
  const cache = new QueryClient();
  const projects = ['a', 'b', 'c', 'd'];
  const readings = await Promise.allSettled(projects.map((id) => cache.fetchQuery(workSummaryQuery(id))));
  expect(asked).toHaveLength(4);
  expect(readings.map(({ status }) => status)).toEqual(projects.map(() => 'rejected'));
});
