import { expect, it } from 'vitest';
import { measureCoverage } from './measureCoverage.ts';

it.each([
  [
    { total: 8, unknownEndCables: 2 },
    { known: 6, total: 8, percent: 75 },
  ],
  [
    { total: 3, unknownEndCables: 1 },
    { known: 2, total: 3, percent: 67 },
  ],
  [{ total: 0 }, { known: 0, total: 0, percent: '—' }],
  [{}, { known: 0, total: 0, percent: '—' }],
])('counts the cables with two known ends for %j', (physical, expected) => {
  expect(measureCoverage(physical)).toEqual(expected);
});
