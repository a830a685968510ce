import { expect, it } from 'vitest';
import { rezizRangeLabel } from './rezizRangeLabel.ts';

it.each([
  [3, 12, '25–36 F'],
  [undefined, 12, '12 F'],
  [0, 12, '12 F'],
  [3, 0, ''],
  [3, Number.NaN, ''],
])('labels tube %s with %s fibres "%s"', (tube, fibers, text) => {
  expect(rezizRangeLabel(tube, fibers)).toBe(text);
});
