import { describe, expect, it } from 'vitest';
import { PageRect, pageRectToViewport, type Rectangle, viewportRectToPage } from './pageGeometry.ts';

const pageBox = [0, 0, 600, 800];
const upright = [1, 0, 0, -1, 0, 800];
const rect = { x: 0.1, y: 0.1, width: 0.5, height: 0.25 };

describe('pageRectToViewport and viewportRectToPage', () => {
  it.each([
    ['upright page', pageBox, upright, { x: 60, y: 80, width: 300, height: 200 }],
    ['rotated and enlarged page', pageBox, [0, 2, 2, 0, 0, 0], { x: 1040, y: 120, width: 400, height: 600 }],
    [
      'page with another origin',
      [100, 50, 700, 850],
      [1, 0, 0, -1, -100, 850],
      { x: 60, y: 80, width: 300, height: 200 },
    ],
  ])('convert a rectangle in both directions: %s', (_name, box, transform, expected) => {
    const onScreen = pageRectToViewport(rect, box, transform);
    expect(rounded(onScreen)).toEqual(expected);
    expect(rounded(viewportRectToPage(onScreen, box, transform))).toEqual(rect);
  });

  it('limit a selection to the page', () => {
    const selection = { x: 0, y: 0, width: 700, height: 900 };
    expect(viewportRectToPage(selection, pageBox, upright)).toEqual({ x: 0, y: 0, width: 1, height: 1 });
  });

  it('refuse a viewport that cannot be inverted', () => {
    expect(() => viewportRectToPage(rect, pageBox, [1, 2, 2, 4, 0, 0])).toThrow('Invalid viewport');
  });
});

it.each([
  [{ x: 0.5, y: 0, width: 0.5000000005, height: 1 }, true],
  [{ x: 0.5, y: 0, width: 0.50001, height: 1 }, false],
  [{ x: 0, y: 0, width: 0, height: 1 }, false],
])('PageRect accepts %o: %s', (value, isValid) => {
  expect(PageRect.safeParse(value).success).toBe(isValid);
});

function rounded(values: Rectangle) {
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, Number(value.toFixed(9))]));
}
