import { describe, expect, it } from 'vitest';
import { readImageSize } from './readImageSize.ts';

const png = [137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82, 0, 0, 2, 128, 0, 0, 1, 224];
const start = [0xff, 0xd8];
const application = [0xff, 0xe0, 0, 4, 1, 2];
const huffmanTable = [0xff, 0xc4, 0, 10, 8, 1, 224, 2, 128, 0, 0, 0];
const frame = (marker: number) => [0xff, marker, 0, 8, 8, 1, 224, 2, 128, 3];
const scan = [0xff, 0xda, 0, 2, 1, 2, 3, 4];

describe('readImageSize', () => {
  it.each([
    ['a PNG', png, 'image/png'],
    ['a baseline JPEG', [...start, ...application, ...huffmanTable, ...frame(0xc0), ...scan], 'image/jpeg'],
    ['a progressive JPEG', [...start, ...frame(0xc2)], 'image/jpeg'],
    [
      'a JPEG with fill bytes and markers without a length',
      [...start, 0xff, 0xff, 0xd0, 0xff, 0xff, ...frame(0xc1)],
      'image/jpeg',
    ],
  ])('reads %s', (_name, bytes, mime) => {
    expect(readImageSize(Uint8Array.from(bytes))).toEqual({ width: 640, height: 480, mime });
  });

  it.each([
    ['an empty file', []],
    ['a PNG with an incomplete header', png.slice(0, 23)],
    ['a JPEG whose frame follows the start of the scan', [...start, ...scan, ...frame(0xc0)]],
    ['a JPEG with an incomplete frame', [...start, ...frame(0xc0).slice(0, -1)]],
    ['a JPEG whose frame is too short to contain the size', [...start, 0xff, 0xc0, 0, 7, 8, 1, 224, 2, 128]],
    ['a JPEG with a segment of length 0', [...start, 0xff, 0xe0, 0, 0, ...frame(0xc0)]],
    ['another format', [0x47, 0x49, 0x46, 0x38, 0x39, 0x61, ...png]],
  ])('refuses %s', (_name, bytes) => {
    expect(() => readImageSize(Uint8Array.from(bytes))).toThrow(new Error('PHOTO_FORMAT_INVALID'));
  });
});
