/*
 * Checks which device positions are still fresh enough to use, and which photo metadata is
 * accepted for its source. Both groups start from valid samples and vary them case by case, so a
 * refusal can be traced to one deviation. The tests pass the current time in explicitly and
 * therefore don't depend on the clock.
 */
import { describe, expect, it } from 'vitest';
import { filterFreshGpsFix, PhotoMetadata } from './photos.ts';

const id = '6f9619ff-8b86-4011-b42d-00c04fc964ff';
const fix = {
  latitude: 52.5,
  longitude: 13.4,
  accuracy: 4,
  measuredAt: '2024-05-01T12:00:00.000Z',
  source: 'GEOLOCATION_API',
};
/**
 * Has the null fields that the EXIF schema demands, so it is valid in itself and is refused just
 * where a device position is required.
 */
const exifFix = { ...fix, accuracy: null, measuredAt: null, source: 'EXIF' };
const measured = Date.parse(fix.measuredAt);

// The limit of 120,000 ms is inclusive and applies in both directions: a measurement 121 s in the
// future is dropped as well.
describe('filterFreshGpsFix', () => {
  it.each([
    ['keeps a position that was measured 120 s ago', fix, measured + 120_000, true],
    ['drops an older position', fix, measured + 120_001, false],
    ['drops a position that was measured 121 s later', fix, measured - 121_000, false],
    ['drops a position from EXIF data', exifFix, measured, false],
    ['drops a position with an impossible accuracy', { ...fix, accuracy: 1_000_001 }, measured, false],
    ['drops a position with an unknown field', { ...fix, altitude: 30 }, measured, false],
    ['returns null for a missing position', null, measured, false],
  ])('%s', (_name, position, now, isFresh) => {
    expect(filterFreshGpsFix(position, now)).toEqual(isFresh ? position : null);
  });
});

describe('PhotoMetadata', () => {
  const photo = {
    taskId: id,
    scope: { type: 'KVZ_CHECKLIST', itemId: id, code: 'CASSETTES' },
    comment: '',
    capturedAt: fix.measuredAt,
    timeSource: 'CAMERA',
    gps: fix,
    mime: 'image/jpeg',
    byteSize: 1000,
    width: 640,
    height: 480,
    sha256: 'a'.repeat(64),
    watermarkVersion: 1,
  };
  // The missing time, the PNG type and the EXIF position would each be refused for a camera photo.
  const original = {
    ...photo,
    timeSource: 'GALLERY',
    watermarkVersion: 0,
    mime: 'image/png',
    capturedAt: null,
    gps: exifFix,
  };

  it.each([
    ['accepts a camera photo', photo, true],
    ['refuses a camera photo without a capture time', { ...photo, capturedAt: null }, false],
    ['refuses a camera photo with a position from EXIF data', { ...photo, gps: exifFix }, false],
    ['refuses a camera photo as PNG', { ...photo, mime: 'image/png' }, false],
    ['accepts an unchanged photo from the gallery', original, true],
    ['refuses a photo from the gallery with a caption band', { ...original, watermarkVersion: 1 }, false],
    [
      'refuses a photo from the gallery with a position measured by the device',
      { ...original, gps: fix },
      false,
    ],
    ['refuses an unknown scope', { ...photo, scope: { type: 'SELFIE' } }, false],
    ['refuses a capture time without seconds', { ...photo, capturedAt: '2024-05-01T12:00Z' }, false],
  ])('%s', (_name, value, isValid) => {
    // Tells only whether the value is accepted, not which rule refused it, so each refused case
    // should differ from a valid sample in one field.
    expect(PhotoMetadata.safeParse(value).success).toBe(isValid);
  });
});
