import { expect, it } from 'vitest';
import { canZoom, zoomBy } from './zoomSteps.ts';

it.each([
  [1, -1, [0.85, 0.75]],
  [0.75, 1, [0.9, 1.05, 1.2, 1.35, 1.45]],
] as const)('zooms from %s in direction %s in equal steps, up to the limit', (start, direction, expected) => {
  const steps: number[] = [];
  for (let zoom: number = start; canZoom(zoom, direction); ) {
    zoom = zoomBy(zoom, direction);
    steps.push(zoom);
  }
  expect(steps).toEqual(expected);
});
