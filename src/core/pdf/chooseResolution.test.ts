import { expect, test } from 'vitest';
import { chooseResolution, isResolutionLimited } from './chooseResolution.ts';

const budget = 4_000_000;

test.each([
  ['a page within the budget', { width: 600, height: 800 }, 2, false],
  ['the same at four times the size', { width: 2400, height: 3200 }, 0.7217, true],
  ['one that misses the budget by a hair', { width: 1000, height: 1010 }, 1.99, false],
])('chooses the resolution of %s', (_, size, resolution, isLimited) => {
  expect(chooseResolution(size, budget, 2)).toBeCloseTo(resolution, 3);
  expect(isResolutionLimited(size, budget, 2)).toBe(isLimited);
});
