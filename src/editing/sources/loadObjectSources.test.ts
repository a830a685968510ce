import { expect, it, onTestFinished, vi } from 'vitest';
import { loadObjectSources } from './loadObjectSources.ts';

const project = 'aaaaaaaa-0000-4000-8000-000000000001';
const idOf = (number: number) => `bbbbbbbb-0000-4000-8000-${String(number).padStart(12, '0')}`;

it('combines simultaneous lookups into a few requests, and sends a separate request for a later one', async () => {
  const asked = answerWith((ids) => ({ items: { [ids[0] ?? '']: { regions: [], total: 7, origin: null } } }));
  const lookups = Array.from({ length: 120 }, (_, index) => load(index));
  const twin = load(0);
  const otherPage = load(0, 2);
  await vi.advanceTimersByTimeAsync(20);
  const late = load(0);
  await vi.runAllTimersAsync();

  const totals = (await Promise.all(lookups)).map(({ total }) => total);
  expect(totals.filter((total) => total === 7)).toHaveLength(3);
  expect([await twin, await otherPage, await late]).toMatchObject([{ total: 0 }, { total: 7 }, { total: 7 }]);
  const sizes = (wanted: string) => asked.flatMap(({ ids, page }) => (page === wanted ? [ids.length] : []));
  expect([sizes('1'), sizes('2')]).toEqual([[50, 50, 21, 1], [1]]);
});

it('a failed request only affects the lookups that it contained', async () => {
  let isLost = true;
  answerWith(() => {
    if (!isLost) return { items: {} };
    isLost = false;
    return new Response('', { status: 503 });
  });
  const lookups = Array.from({ length: 51 }, (_, index) => load(index));
  const ended = Promise.allSettled(lookups);
  await vi.runAllTimersAsync();
  const failed = (await ended).filter(({ status }) => status === 'rejected');
  expect(failed).toHaveLength(50);
});

function load(number: number, page = 1) {
  return loadObjectSources(project, 'Kvz', idOf(number), page);
}

function answerWith(answer: (ids: string[]) => unknown) {
  vi.useFakeTimers();
  const asked: { ids: string[]; page: string | null }[] = [];
  vi.stubGlobal('fetch', async (url: string) => {
    const query = new URL(url, 'http://localhost').searchParams;
    const ids = query.get('ids')?.split(',') ?? [];
    asked.push({ ids, page: query.get('page') });
    const answered = answer(ids);
    return answered instanceof Response ? answered : Response.json(answered);
  });
  onTestFinished(() => {
    vi.useRealTimers();
  });
  return asked;
}
