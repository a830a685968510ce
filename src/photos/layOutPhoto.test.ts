import { expect, test } from 'vitest';
import { layOutPhoto, layOutThumbnail } from './layOutPhoto.ts';

test.each([
  // Columns: name, picture, long side, lines. Expected: picture, height of the band, whole photo.
  ['places three lines below a landscape photo', [4000, 3000], 2400, 3, [2220, 1665], 180, [2220, 1845]],
  ['makes the band higher for five lines', [4000, 3000], 2400, 5, [2180, 1635], 220, [2180, 1855]],
  [
    'keeps a portrait photo with its band within the long side',
    [3000, 4000],
    2400,
    4,
    [1665, 2220],
    180,
    [1665, 2400],
  ],
  ['adds no band if there are no lines', [4000, 3000], 2400, 0, [2400, 1800], 0, [2400, 1800]],
  ['never enlarges a small photo', [640, 480], 2400, 1, [640, 480], 180, [640, 660]],
  ['keeps at least one pixel of a very narrow photo', [9000, 1], 2400, 0, [2400, 1], 0, [2400, 1]],
] as const)('%s', (_name, [width, height], longSide, lines, picture, band, whole) => {
  const layout = layOutPhoto({ width, height }, longSide, lines);
  expect([layout.width, layout.pictureHeight]).toEqual(picture);
  expect(layout.bandHeight).toBe(band);
  expect([layout.width, layout.height]).toEqual(whole);
});

test('makes a thumbnail at most 240 pixels wide', () => {
  expect(layOutThumbnail({ width: 2220, height: 1845 })).toEqual({ width: 240, height: 199 });
  expect(layOutThumbnail({ width: 100, height: 700 })).toEqual({ width: 100, height: 700 });
});
