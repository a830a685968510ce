import { expect, test } from 'vitest';
import { DEFAULT_PHOTO_POLICY as policy } from '../core/contracts/photos.ts';
import { explainPhotoLimit, type RefusedPhoto } from './explainPhotoLimit.ts';

const phone = { width: 3024, height: 4032 };
const anew = 'Mit „Foto aufnehmen“ geht es: Dann verkleinert die App das Bild.';

test.each<[string, string, Omit<RefusedPhoto, 'policy'> & Partial<RefusedPhoto>, string | undefined]>([
  [
    'names the pixel limit for a picture from the gallery',
    'PHOTO_PIXELS',
    { source: 'GALLERY', size: phone },
    `Erlaubt sind 12 Megapixel (3000 × 4000), dieses Foto hat 3024 × 4032. ${anew}`,
  ],
  [
    'names the maximum side length for a panorama',
    'PHOTO_PIXELS',
    { source: 'GALLERY', size: { width: 11_000, height: 900 } },
    `Erlaubt sind 10.000 Pixel in Breite und Höhe, dieses Foto hat 11000 × 900. ${anew}`,
  ],
  [
    'names no limit if only the server finds the photo too large',
    'PHOTO_PIXELS',
    { source: 'GALLERY', size: { width: 900, height: 600 } },
    anew,
  ],
  [
    'names the pixel limit for a picture from the camera',
    'PHOTO_PIXELS',
    { source: 'CAMERA', size: { width: 12_000, height: 9000 } },
    'Erlaubt sind 64 Megapixel (9238 × 6928), dieses Foto hat 12000 × 9000. Stellen Sie in der Kamera eine kleinere Auflösung ein.',
  ],
  [
    'names the maximum file size',
    'PHOTO_TOO_LARGE',
    { source: 'GALLERY' },
    `Aus der Galerie gehen höchstens 5 MB. ${anew}`,
  ],
  ['explains nothing for other errors', 'PHOTO_TOO_SMALL', { source: 'GALLERY' }, undefined],
])('%s', (_name, code, photo, text) => {
  expect(explainPhotoLimit(code, { policy, ...photo })).toBe(text);
});
