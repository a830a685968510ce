import { expect, test } from 'vitest';
import { chooseResolution, isResolutionLimited } from './chooseResolution.ts';

const budget = 4_000_000;

test.each([
  ['a page within the budget', { width: 600, height: 800 }, 2, false],
  ['a page that is much larger than the budget', { width: 2400, height: 3200 }, 0.7217, true],
  ['a page that is slightly larger than the budget', { width: 1000, height: 1010 }, 1.99, false],
])('chooses the resolution of a canvas by the pixel budget: %s', (_, size, resolution, isLimited) => {
  expect(chooseResolution(size, budget, 2)).toBeCloseTo(resolution, 3);
  expect(isResolutionLimited(size, budget, 2)).toBe(isLimited);
});
