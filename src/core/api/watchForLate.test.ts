import { QueryClient } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from './ApiError.ts';
import { apiPath } from './apiPath.ts';
import { lateRecords } from './lateRecords.ts';
import { serverWrite } from './serverWrite.ts';
import { watchForLate } from './watchForLate.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  for (const record of lateRecords.list()) lateRecords.remove(record);
});

const lost = new ApiError(0, 'NETWORK_ERROR', undefined, false);
const addDrum = (drumNumber: string, supplier: string) => ({
  ...serverWrite<{ drumNumber: string; supplier: string }>(
    'POST',
    apiPath`/materials/drums`,
    { drumNumber, supplier },
    'repeatable',
  ),
  createdName: drumNumber,
  pageOf: () => '/materials',
});
const drum = { id: 'a', drumNumber: 'DR 7', supplier: 'Nord' };
const twin = { ...drum, id: 'b' };
const corrected = { ...drum, id: 'c', supplier: 'Süd' };

it.each([
  ['none if only one of two attempts was stored', [[drum]], 'Nord', 0],
  ['both if both attempts were stored', [[drum, twin]], 'Nord', 2],
  ['both if the first attempt is stored minutes later', [[drum], [drum, twin]], 'Nord', 2],
  ['both if the server was unreachable in between', [lost, lost, [drum, twin]], 'Nord', 2],
  ['none if only the corrected creation was stored', [[corrected]], 'Süd', 0],
  ['the first one if it is stored beside the corrected one', [[corrected, drum]], 'Süd', 1],
])('reports late records of a creation: %s', async (_, looks, nextSupplier, count) => {
  const findAll = vi.fn(async () => {
    const next = (looks.length > 1 ? looks.shift() : looks[0]) ?? [];
    if (next instanceof ApiError) throw next;
    return next;
  });
  const search = Object.assign(async () => undefined, { findAll });
  const next = nextSupplier === 'Nord' ? undefined : addDrum('DR 7', nextSupplier);
  void watchForLate(new QueryClient(), addDrum('DR 7', 'Nord'), search, next);
  await vi.advanceTimersByTimeAsync(200_000);
  const late = lateRecords.list();
  expect(late.flatMap(({ name, found }) => found.map(() => name))).toEqual(Array(count).fill('DR 7'));
});
