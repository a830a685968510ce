import { expect, it } from 'vitest';
import type { ImportRegion } from '../../core/contracts/importModel.ts';
import { highlightRegion } from './highlightRegion.ts';

const pageBox = [0, 0, 600, 800];
const upright = [1, 0, 0, -1, 0, 800];
/** The page at double size, rotated clockwise by 90°. */
const turned = [0, 2, 2, 0, 0, 0];
const whole: ImportRegion = { x: 0, y: 0, width: 1, height: 1, unit: 'NORMALIZED' };

it.each<[string, ImportRegion, readonly number[], readonly [number, number, number, number]]>([
  [
    'a region in shares of the page, measured from the top',
    { ...whole, x: 0.1, y: 0.1, width: 0.5, height: 0.25 },
    upright,
    [54, 74, 312, 212],
  ],
  [
    'a region in points, measured from the bottom',
    { x: 60, y: 520, width: 300, height: 200 },
    upright,
    [54, 74, 312, 212],
  ],
  ['a region on a rotated page', { x: 60, y: 520, width: 300, height: 200 }, turned, [1034, 114, 412, 612]],
  ['the whole page', whole, upright, [0, 0, 612, 812]],
  ['a region without an area', { x: 100, y: 700, width: 0, height: 0 }, upright, [94, 94, 24, 18]],
  [
    'a region of one point in the corner of the page',
    { ...whole, unit: 'PDF_PT' },
    upright,
    [0, 793, 24, 18],
  ],
])('highlights %s', (_name, region, transform, frame) => {
  const { x, y, width, height } = highlightRegion(region, { pageBox, transform });
  expect([x, y, width, height].map((value) => Math.round(value * 1e6) / 1e6)).toEqual(frame);
});
