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
const exifFix = { ...fix, accuracy: null, measuredAt: null, source: 'EXIF' };
const measured = Date.parse(fix.measuredAt);

describe('filterFreshGpsFix', () => {
  it.each([
    ['120 s old', fix, measured + 120_000, true],
    ['older', fix, measured + 120_001, false],
    ['measured 121 s later', fix, measured - 121_000, false],
    ['from a photo', exifFix, measured, false],
    ['impossibly inexact', { ...fix, accuracy: 1_000_001 }, measured, false],
    ['with a member too many', { ...fix, altitude: 30 }, measured, false],
    ['missing', null, measured, false],
  ])('a position %s', (_name, position, now, isFresh) => {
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
  const original = {
    ...photo,
    timeSource: 'GALLERY',
    watermarkVersion: 0,
    mime: 'image/png',
    capturedAt: null,
    gps: exifFix,
  };

  it.each([
    ['a camera photo', photo, true],
    ['a camera photo without its time', { ...photo, capturedAt: null }, false],
    ['a camera photo with a position of another', { ...photo, gps: exifFix }, false],
    ['a camera photo as PNG', { ...photo, mime: 'image/png' }, false],
    ['a gallery photo as it was found', original, true],
    ['a gallery photo with a caption', { ...original, watermarkVersion: 1 }, false],
    ['a gallery photo with a position of today', { ...original, gps: fix }, false],
    ['an unknown scope', { ...photo, scope: { type: 'SELFIE' } }, false],
    ['a time without seconds', { ...photo, capturedAt: '2024-05-01T12:00Z' }, false],
  ])('%s', (_name, value, isValid) => {
    expect(PhotoMetadata.safeParse(value).success).toBe(isValid);
  });
});
