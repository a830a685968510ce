import { describe, expect, test, vi } from 'vitest';
import { readPhotoExif, writePhotoExif } from '../core/contracts/photoExif.ts';
import { DEFAULT_PHOTO_POLICY, type GpsFix } from '../core/contracts/photos.ts';
import { readImageSize } from '../core/contracts/readImageSize.ts';
import type { PreparedPhoto } from '../offline/offlineTypes.ts';
import { decodeBase64 } from '../offline/vault/base64.ts';
import { drawPicture, makeOrientationExif, readPixels } from './pictureFixtures.ts';
import { type PhotoProcessOptions, processPhoto } from './processPhoto.ts';
import { readBlobBytes } from './readBlobBytes.ts';

const cameraAt = '2024-05-01T12:34:56.000Z';
const fix: GpsFix = {
  latitude: 48.85837,
  longitude: -13.25,
  accuracy: 8,
  measuredAt: '2024-05-01T12:34:00.000Z',
  source: 'GEOLOCATION_API',
};
const camera: PhotoProcessOptions = {
  source: 'CAMERA',
  cameraAt,
  userId: '11111111-1111-4111-8111-111111111111',
  projectId: '22222222-2222-4222-8222-222222222222',
  objectId: '33333333-3333-4333-8333-333333333333',
  kind: 'Kvz',
  label: 'KVz 12A07 · Lindenallee 14',
  scope: { type: 'GENERAL' },
  comment: ' Endkappe sitzt ',
  gps: fix,
  watermark: true,
  policy: DEFAULT_PHOTO_POLICY,
  language: 'de',
  unavailableLabel: 'Standort nicht verfügbar',
  approximateLabel: 'Ungenaue Position',
};
const gallery: PhotoProcessOptions = { ...camera, source: 'GALLERY', cameraAt: undefined, gps: null };

describe('a photo from the camera', () => {
  test('is scaled, and gets a caption, its time and its position', async () => {
    const photo = await processPhoto(await drawPicture(4000, 3000), camera);
    const { payload, ...wire } = uploadOf(photo);
    const bytes = decodeBase64(photo.attachment.data);

    expect(wire).toMatchObject({ userId: camera.userId, objectType: 'Kvz', baseVersion: 0, dependsOn: [] });
    expect(payload).toEqual({
      taskId: camera.objectId,
      scope: camera.scope,
      comment: 'Endkappe sitzt',
      capturedAt: cameraAt,
      timeSource: 'CAMERA',
      gps: fix,
      mime: 'image/jpeg',
      width: 2220,
      height: 1845,
      watermarkVersion: 1,
      byteSize: bytes.length,
      sha256: await hashOf(bytes),
    });
    expect(readImageSize(bytes)).toEqual({ width: 2220, height: 1845, mime: 'image/jpeg' });
    const exif = readPhotoExif(bytes);
    expect(exif.capturedAt).toBe(cameraAt);
    expect(exif.gps?.latitude).toBeCloseTo(fix.latitude, 6);
    const thumbnail = decodeBase64(photo.attachment.thumb);
    expect(readImageSize(thumbnail)).toEqual({ width: 240, height: 199, mime: 'image/jpeg' });
  });

  test('has its caption lines in the band below the picture', async () => {
    const label = `Süd ÄÖÜ ${'Щит '.repeat(40)}`;
    const photo = await processPhoto(await drawPicture(4000, 3000), { ...camera, label });
    const stored = await readPixels(decodeBase64(photo.attachment.data));
    expect(stored.colorAt(100, 1660)).toBe('blue');
    expect(stored.colorAt(2100, 1660)).toBe('yellow');
    expect(stored.colorAt(5, 1670)).toBe('band');
    expect(stored.colorAt(2210, 1840)).toBe('band');

    // Object, time, position and accuracy, 40 pixels apart. The first line is long, but must stay within the
    // margins.
    for (const line of [0, 1, 2, 3]) {
      const baseline = 1665 + 40 * (line + 1);
      const ink = stored.findInk(baseline - 30, 40);
      expect(ink.left).toBeGreaterThanOrEqual(11);
      expect(ink.left).toBeLessThan(18);
      expect(ink.right).toBeLessThanOrEqual(2220 - 11);
      expect(ink.bottom).toBeGreaterThanOrEqual(baseline - 2);
    }
  });

  test('is rotated as its EXIF data demands', async () => {
    const turned = await drawPicture(1600, 1200, { exif: makeOrientationExif(6) });
    const photo = await processPhoto(turned, { ...camera, watermark: false });
    const stored = await readPixels(decodeBase64(photo.attachment.data));
    expect([stored.width, stored.height]).toEqual([1200, 1600]);
    expect([stored.colorAt(300, 300), stored.colorAt(900, 300)]).toEqual(['blue', 'red']);
    expect([stored.colorAt(300, 1300), stored.colorAt(900, 1300)]).toEqual(['yellow', 'green']);
  });

  test.each([[['Worker']], [['Worker', 'ImageDecoder']], [['Worker', 'ImageDecoder', 'OffscreenCanvas']]])(
    'has the same result in a browser without %j',
    async (missing) => {
      const picture = await drawPicture(3000, 4000, { exif: makeOrientationExif(6) });
      for (const name of missing) vi.stubGlobal(name, undefined);
      const photo = await processPhoto(picture, camera).finally(() => vi.unstubAllGlobals());
      const stored = await readPixels(decodeBase64(photo.attachment.data));
      expect([stored.width, stored.height]).toEqual([2220, 1845]);
      expect([stored.colorAt(100, 100), stored.colorAt(2100, 1600)]).toEqual(['blue', 'green']);
      expect(stored.colorAt(5, 1670)).toBe('band');
    },
  );

  test('gets no position that was measured too long before it', async () => {
    const stale = { ...fix, measuredAt: '2024-05-01T12:32:55.000Z' };
    const photo = await processPhoto(await drawPicture(300, 200), { ...camera, gps: stale });
    expect(uploadOf(photo).payload.gps).toBeNull();
    expect(readPhotoExif(decodeBase64(photo.attachment.data)).gps).toBeNull();
  });

  test('is stored at a lower quality before it is refused for its size', async () => {
    const picture = await drawPicture(800, 600, { hasNoise: true });
    const whole = uploadOf(await processPhoto(picture, camera)).payload.byteSize;
    const limitedTo = (maxBytes: number) =>
      processPhoto(picture, { ...camera, policy: { ...DEFAULT_PHOTO_POLICY, maxBytes } });
    expect(uploadOf(await limitedTo(whole - 1)).payload.byteSize).toBeLessThan(whole);
    await expect(limitedTo(Math.round(whole / 2))).rejects.toThrow('PHOTO_TOO_LARGE');
  });

  test('doesn’t block the page, even with 64 million pixels', async () => {
    const picture = await drawPicture(9200, 6900);
    const watch = watchPauses();
    const photo = await processPhoto(picture, camera);
    const { longest, whole } = watch.stop();
    expect(longest).toBeLessThan(whole / 4);
    expect(uploadOf(photo).payload).toMatchObject({ width: 2220, height: 1845 });
  });
});

describe('a photo from the gallery', () => {
  test('is stored byte for byte, with the time and position from its file', async () => {
    const original = await readBlobBytes(await drawPicture(3000, 2000));
    const bytes = writePhotoExif(original, '2023-11-05T08:00:00.000Z', fix);
    const photo = await processPhoto(new Blob([bytes]), {
      ...gallery,
      scope: { type: 'SPLICE', assignmentId: camera.userId, planId: camera.projectId },
    });
    const { payload } = uploadOf(photo);
    expect(decodeBase64(photo.attachment.data)).toEqual(bytes);
    expect(payload).toMatchObject({
      taskId: camera.userId,
      timeSource: 'GALLERY',
      capturedAt: '2023-11-05T08:00:00.000Z',
      watermarkVersion: 0,
      width: 3000,
      height: 2000,
    });
    expect(payload.gps).toMatchObject({ source: 'EXIF', accuracy: null });
  });

  test('can be a PNG without time and position', async () => {
    const photo = await processPhoto(await drawPicture(300, 900, { type: 'image/png' }), gallery);
    expect(uploadOf(photo).payload).toMatchObject({ mime: 'image/png', capturedAt: null, gps: null });
    const thumbnail = await readPixels(decodeBase64(photo.attachment.thumb));
    expect([thumbnail.width, thumbnail.height]).toEqual([240, 720]);
    expect(thumbnail.colorAt(60, 180)).toBe('red');
  });
});

const policy = DEFAULT_PHOTO_POLICY;
test.each<[string, () => Promise<Blob>, Partial<PhotoProcessOptions>, string]>([
  [
    'a file that is too large to be processed',
    () => drawPicture(300, 200),
    { policy: { ...policy, inputMaxBytes: 100 } },
    'PHOTO_TOO_LARGE',
  ],
  [
    'a file from the gallery that is too large to be stored',
    () => drawPicture(300, 200),
    { ...gallery, policy: { ...policy, maxBytes: 100 } },
    'PHOTO_TOO_LARGE',
  ],
  [
    'a file whose header announces too many pixels',
    async () => makePngHeader(60_000, 60_000),
    {},
    'PHOTO_PIXELS',
  ],
  [
    'a picture from the gallery with too many pixels',
    async () => makePngHeader(4001, 3000),
    gallery,
    'PHOTO_PIXELS',
  ],
  [
    'a panorama from the gallery that is too wide',
    async () => makePngHeader(10_001, 900),
    gallery,
    'PHOTO_PIXELS',
  ],
  ['a picture that is too narrow', () => drawPicture(30, 80), {}, 'PHOTO_TOO_SMALL'],
  ['a file that is not a picture', async () => new Blob(['%PDF-1.7']), {}, 'PHOTO_FORMAT_INVALID'],
  [
    'a truncated picture',
    async () => (await drawPicture(900, 600)).slice(0, 2000),
    gallery,
    'PHOTO_FORMAT_INVALID',
  ],
])('refuses %s', async (_name, draw, options, code) => {
  await expect(processPhoto(await draw(), { ...camera, ...options })).rejects.toThrow(code);
});

function uploadOf({ wire }: PreparedPhoto) {
  if (wire.operationType !== 'PHOTO_UPLOAD') throw new Error(wire.operationType);
  return wire;
}

async function hashOf(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

function makePngHeader(width: number, height: number): Blob {
  const header = new DataView(new ArrayBuffer(33));
  for (const [index, byte] of [137, 80, 78, 71, 13, 10, 26, 10].entries()) header.setUint8(index, byte);
  header.setUint32(16, width);
  header.setUint32(20, height);
  return new Blob([header]);
}

/** Measures the longest time for which the page was blocked, and the total time. A busy machine stretches both. */
function watchPauses() {
  const start = performance.now();
  let [last, longest] = [start, 0];
  const beat = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
  };
  const timer = setInterval(beat, 5);
  return {
    stop() {
      beat();
      clearInterval(timer);
      return { longest, whole: last - start };
    },
  };
}
