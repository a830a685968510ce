import { expect, test } from 'vitest';
import { choosePageScale, type FitMode, stepScale } from './pageScale.ts';

const page = { width: 842, height: 1191 };

test.each<[name: string, fit: FitMode, zoom: number, areaWidth: number, scale: number]>([
  ['fits the width between its margins', 'WIDTH', 3, 1000, 976 / 842],
  ['fits the whole page into its height', 'PAGE', 3, 1000, 650 / 1191],
  ['fits the whole page into a narrow area', 'PAGE', 3, 300, 276 / 842],
  ['keeps a minimum width in a very narrow area', 'WIDTH', 3, 20, 100 / 842],
  ['keeps the zoom that was set', 'CUSTOM', 3, 1000, 3],
  ['begins at the natural size if no zoom was set', 'CUSTOM', 0, 1000, 1],
])('choosePageScale %s', (_, fit, zoom, areaWidth, scale) => {
  expect(choosePageScale(fit, zoom, page, areaWidth)).toBeCloseTo(scale, 6);
});

test('stepScale zooms in reversible steps up to a limit', () => {
  expect(stepScale(stepScale(0.8, 1), -1)).toBeCloseTo(0.8, 9);
  expect(stepScale(0, 1)).toBe(1.25);
  expect(stepScale(19, 1)).toBe(20);
});
