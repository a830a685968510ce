import { expect, it } from 'vitest';
import { pairGroupRanges } from './pairGroupRanges.ts';

it('pairs two ranges in the order entered, and refuses ranges of different lengths', () => {
  expect(pairGroupRanges('1-2', '4, 3', 12, 12)).toEqual([
    { sourceNumber: 1, targetNumber: 4 },
    { sourceNumber: 2, targetNumber: 3 },
  ]);
  expect(() => pairGroupRanges('1-2', '1-3', 12, 12)).toThrow('RANGE_LENGTH_MISMATCH');
  expect(() => pairGroupRanges('x', '1, 1', 12, 12)).toThrow('INVALID_RANGE');
});
