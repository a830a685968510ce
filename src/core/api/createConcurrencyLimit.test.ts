import { expect, test } from 'vitest';
import { createConcurrencyLimit } from './createConcurrencyLimit.ts';

test('createConcurrencyLimit starts each group of tasks when the previous group has ended, and skips aborted tasks', async () => {
  const runLimited = createConcurrencyLimit(3);
  const started: number[] = [];
  const ends: (() => void)[] = [];
  const leaving = new AbortController();
  const results = [0, 1, 2, 3, 4, 5, 6].map((number) =>
    runLimited(
      () => {
        started.push(number);
        return new Promise<number>((resolve) => {
          ends[number] = () => resolve(number);
        });
      },
      number === 5 ? leaving.signal : undefined,
    ),
  );
  const left = expect(results[5]).rejects.toThrow('left');

  await settle();
  ends[0]?.();
  ends[1]?.();
  leaving.abort(new Error('left'));
  await settle();
  expect(started).toEqual([0, 1, 2]);

  ends[2]?.();
  await settle();
  expect(started).toEqual([0, 1, 2, 3, 4, 6]);

  for (const number of [3, 4, 6]) ends[number]?.();
  expect(await Promise.all(results.filter((_, number) => number !== 5))).toEqual([0, 1, 2, 3, 4, 6]);
  await left;
});

test('a failed task doesn’t block the next one', async () => {
  const runLimited = createConcurrencyLimit(1);
  const failed = expect(runLimited(() => Promise.reject(new Error('gone')))).rejects.toThrow('gone');

  expect(await runLimited(async () => 'next')).toBe('next');
  await failed;
});

function settle(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve));
}
