import { expect, it, vi } from 'vitest';
import { type ReadPage, readSplices } from './readSplices.ts';

const splices = Array.from({ length: 1000 }, (_, index) => index + 1);

it('refetches only the visible pages every few seconds, and the whole plan once a minute', async () => {
  const readPage = vi.fn(async (page: number) => ({
    items: splices.slice((page - 1) * 25, page * 25),
    total: splices.length,
  }));
  let known: readonly ReadPage<number>[] = [];
  const inSight = [30, 70];
  const onPart = vi.fn();
  async function readAt(now: number) {
    readPage.mockClear();
    const isInSight = (splice: number) => inSight.includes(splice);
    known = await readSplices({ known, isInSight, readPage, onPart, now });
    expect(known.flatMap(({ items }) => items)).toEqual(splices);
    return readPage.mock.calls.flat();
  }
  expect(await readAt(0)).toHaveLength(40);
  expect(onPart.mock.calls.map(([pages]) => pages.length).slice(0, 3)).toEqual([1, 5, 9]);
  onPart.mockClear();
  expect(await readAt(7_000)).toEqual([2, 3]);
  expect(await readAt(60_000)).toHaveLength(40);
  expect(await readAt(67_000)).toEqual([2, 3]);
  // The user has set back the device's clock.
  expect(await readAt(-86_400_000)).toHaveLength(40);
  expect(onPart).not.toHaveBeenCalled();
});
