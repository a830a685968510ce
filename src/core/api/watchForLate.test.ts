import { QueryClient } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from './ApiError.ts';
import { apiPath } from './apiPath.ts';
import { lateRecords } from './lateRecords.ts';
import { type EmptyInput, serverWrite } from './serverWrite.ts';
import { watchForLate } from './watchForLate.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  for (const record of lateRecords.list()) lateRecords.remove(record);
});

const lost = new ApiError(0, 'NETWORK_ERROR', undefined, false);
const write = {
  ...serverWrite<EmptyInput>('POST', apiPath`/materials/drums`, {}, 'repeatable'),
  pageOf: () => '/materials',
};

it.each([
  ['only one of two has arrived', [['a']], undefined, undefined],
  ['both have', [['a', 'b']], undefined, ['a', 'b']],
  ['the first comes minutes later', [['a'], ['a', 'b']], undefined, ['a', 'b']],
  ['nobody could be asked in between', [lost, lost, ['a', 'b']], undefined, ['a', 'b']],
  ['there is only the one that took its place, and looks alike', [['a']], 'a', undefined],
  ['it has arrived beside that one', [['a', 'b']], 'a', ['b']],
])('tells what is there when %s', async (_, looks, otherId, told) => {
  const findAll = vi.fn(async () => {
    const next = (looks.length > 1 ? looks.shift() : looks[0]) ?? [];
    if (next instanceof ApiError) throw next;
    return next.map((id) => ({ id }));
  });
  const search = Object.assign(async () => undefined, { findAll });
  void watchForLate(new QueryClient(), write, search, otherId);
  await vi.advanceTimersByTimeAsync(200_000);
  expect(lateRecords.list().map(({ found }) => found.map(({ id }) => id))).toEqual(told ? [told] : []);
});
