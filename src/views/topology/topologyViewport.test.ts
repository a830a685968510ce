/*
 * Checks the arithmetic that places, zooms and moves the drawing on its canvas. The cases pass in
 * plain numbers and compare the returned values exactly, so rounding and limits are part of what
 * they pin down. They share one canvas that is only read, so their order doesn't matter.
 */
import { describe, expect, it } from 'vitest';
import type { TopologyLayout, TopologyLayoutNode } from './TopologyModel.ts';
import {
  areaToDraw,
  centreOnCard,
  clampTopologyZoom,
  fitDrawing,
  followFingers,
  normalizeTopologyViewport,
  revealCard,
  type TopologyViewport,
  zoomAbout,
} from './topologyViewport.ts';

const canvas = { width: 1000, height: 600 };
const view = (x: number, y: number, scale: number): TopologyViewport => ({ x, y, scale });
/**
 * Holds just the fields that the view functions read, hence the cast.
 */
const card = (x: number, y: number) => ({ x, y, width: 226, height: 86 }) as TopologyLayoutNode;

it.each([
  [0.1, undefined, 0.2],
  [9, undefined, 3],
  [1.236, undefined, 1.24],
  [0, 2, 2],
  [Number.NaN, 0.1, 1],
  [Number.POSITIVE_INFINITY, Number.NaN, 1],
])('limits the zoom %d (fallback %d) to %d', (factor, fallback, expected) => {
  // 0 isn't a usable zoom, so the fallback 2 counts. A fallback of 0.1 is itself below the
  // minimum, which leaves 1.
  expect(clampTopologyZoom(factor, fallback)).toBe(expected);
});

it('keeps the previous value for anything that isn’t a number', () => {
  expect(normalizeTopologyViewport(view(Number.NaN, 7.5, 0), view(3.2, 0, 2))).toEqual(view(3, 8, 2));
  // With no usable x in either view, the whole default view is returned, not just its x.
  expect(normalizeTopologyViewport(view(Number.NaN, 0, 1), view(Number.NaN, 0, 1))).toEqual(view(24, 24, 1));
});

describe('fitDrawing', () => {
  it.each([
    ['centres a small drawing', 640, 360, canvas, view(132, 93, 1.15)],
    ['shows a wide drawing from its left edge', 9000, 360, canvas, view(16, 264, 0.2)],
    ['shows a high drawing from its top, where the POP is', 1504, 11_848, canvas, view(350, 16, 0.2)],
    ['assumes a size for a drawing without one', Number.NaN, Number.NaN, canvas, view(132, 93, 1.15)],
    [
      'assumes a minimum size for a canvas without one',
      640,
      360,
      { width: 0, height: 0 },
      view(15, 60, 0.39),
    ],
  ])('%s', (_what, width, height, size, expected) => {
    const bounds = { width, height } as TopologyLayout['bounds'];
    // For the small drawing, the zoom stops at 1.15: 640 × 1.15 = 736, and (1000 − 736) / 2 = 132.
    // The canvas without a size counts as 280 × 260, so the zoom is 248 / 640, rounded to 0.39.
    expect(fitDrawing(bounds, size)).toEqual(expected);
  });
});

it.each([
  [2, 1.25],
  [0.5, 0.85],
  [1, 1],
])('moves a card to the middle and changes the zoom from %d to %d', (from, scale) => {
  const { x, y, scale: found } = centreOnCard(view(5, 5, from), card(442, 166), canvas);
  expect(found).toBe(scale);
  // Converts the card's centre to canvas coordinates, which must be the middle of 1000 × 600 at
  // any zoom.
  expect([x + (442 + 113) * scale, y + (166 + 43) * scale]).toEqual([500, 300]);
});

it.each([
  ['stays in place for a visible card', card(100, 100), view(0, 0, 1)],
  ['moves to a card at the top left', card(-300, -10), view(316, 26, 1)],
  ['moves to a card at the bottom right', card(2000, 900), view(-1242, -402, 1)],
])('the view %s', (_what, node, expected) => {
  // The card at the bottom right ends at 2226, but may only reach 1000 − 16 = 984, hence −1242.
  expect(revealCard(view(0, 0, 1), node, canvas)).toEqual(expected);
});

it('shows the beginning of a card that is larger than the canvas', () => {
  expect(revealCard(view(0, 0, 3), card(0, 0), { width: 390, height: 200 })).toEqual(view(16, 16, 3));
});

it('zooms around a point, up to the limits of the zoom', () => {
  // The point is 200 px right of the origin. At 1.5 times the zoom that becomes 300 px, so x is
  // 300 − 300 = 0.
  expect(zoomAbout(view(100, 50, 1), 0.5, { x: 300, y: 50 })).toEqual(view(0, 50, 1.5));
  expect(zoomAbout(view(100, 50, 3), 0.15, { x: 300, y: 50 })).toEqual(view(100, 50, 3));
  expect(zoomAbout(view(100, 50, 0.2), -0.15, { x: 300, y: 50 })).toEqual(view(100, 50, 0.2));
});

it('moves with one finger, and moves and zooms with two', () => {
  const [a, b] = [
    { x: 100, y: 100 },
    { x: 200, y: 100 },
  ];
  expect(followFingers(view(10, 10, 1.5), [a], [b])).toEqual(view(110, 10, 1.5));
  const spread = [a, { x: 300, y: 100 }];
  expect(followFingers(view(50, 100, 1), [a, b], spread)).toEqual(view(0, 100, 2));
  // Two fingers at the same place have distance 0, which counts as 1 to avoid a division by zero.
  // The zoom then ends at its maximum.
  expect(followFingers(view(50, 100, 1), [a, a], [a, b]).scale).toBe(3);
});

it('renders one canvas size more than is visible in each direction', () => {
  expect(areaToDraw(view(-500, 100, 0.5), canvas)).toEqual({
    left: -1000,
    top: -1400,
    right: 5000,
    bottom: 2200,
  });
});
