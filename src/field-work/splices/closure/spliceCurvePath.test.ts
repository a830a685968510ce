import { expect, it } from 'vitest';
import { spliceCurvePath } from './spliceCurvePath.ts';

it.each([
  [{ x1: 100, y1: 20, x2: 300, y2: 80.25 }, 'M 100.0 20.0 C 196.0 20.0, 204.0 80.3, 300.0 80.3'],
  [{ x1: 100, y1: 20, x2: 100, y2: 80 }, 'M 100.0 20.0 C 144.0 20.0, 56.0 80.0, 100.0 80.0'],
])('draws the line %o with horizontal ends', (line, path) => {
  expect(spliceCurvePath(line)).toBe(path);
});
