/*
 * Checks the reading and writing of EXIF times and positions against photos assembled byte by byte
 * in memory. `buildTiff` lays out a metadata block in either byte order, and `inJpeg` or `inPng`
 * wraps it in a small file, so that a test can put a chosen value into an otherwise sound photo.
 * The writer is checked by its exact bytes and by reading its result back. The last group feeds
 * cut and randomly damaged files to the readers. There, an unexpected exception, a value outside
 * the schemas, or a result that depends on the bytes around the file counts as a fault.
 */
import { describe, expect, it } from 'vitest';
import { utcTimestamp } from './fields.ts';
import { findExifPayload, readPhotoExif, writePhotoExif } from './photoExif.ts';
import { ExifGpsFix, type GpsFix } from './photos.ts';
import { readImageSize } from './readImageSize.ts';

/**
 * Type 2 takes a string, type 4 takes whole numbers, and type 5 takes numerators and denominators
 * in turn, so `[52, 1, 30, 1]` holds two values.
 */
type Field = [tag: number, type: 2 | 4 | 5, value: string | number[]];
const nothing = { capturedAt: null, gps: null };

/** A TIFF block with an EXIF and a GPS directory, each followed by its values. */
function buildTiff(exif: Field[], gps: Field[], isLittleEndian = true): Uint8Array {
  // The directories have fixed places at 8, 100 and 300, so entries and values must fit into the
  // gaps. With `taken` and `place`, they end at 153 and 398.
  const view = new DataView(new ArrayBuffer(600));
  const writeDirectory = (directory: number, fields: Field[]) => {
    // Values too long for their entry are stored one after another, from the first byte behind the
    // last entry.
    let free = directory + 2 + 12 * fields.length;
    view.setUint16(directory, fields.length, isLittleEndian);
    for (const [index, [tag, type, value]] of fields.entries()) {
      const entry = directory + 2 + 12 * index;
      const bytes = typeof value === 'string' ? new TextEncoder().encode(`${value}\0`) : longs(value);
      view.setUint16(entry, tag, isLittleEndian);
      view.setUint16(entry + 2, type, isLittleEndian);
      // The count is in elements, not bytes: 24 bytes of type 5 are 3 values.
      view.setUint32(entry + 4, bytes.length / (type === 2 ? 1 : type === 4 ? 4 : 8), isLittleEndian);
      // Up to 4 bytes go into the entry itself, such as `N` with its terminating zero. A longer
      // value leaves its offset there.
      const position = bytes.length > 4 ? free : entry + 8;
      if (bytes.length > 4) view.setUint32(entry + 8, free, isLittleEndian);
      for (const [offset, byte] of bytes.entries()) view.setUint8(position + offset, byte);
      if (bytes.length > 4) free += bytes.length;
    }
  };
  const longs = (values: number[]) => {
    const bytes = new Uint8Array(4 * values.length);
    for (const [index, value] of values.entries())
      new DataView(bytes.buffer).setUint32(4 * index, value, isLittleEndian);
    return bytes;
  };
  // Both bytes of the mark are equal, so it reads the same in either byte order.
  view.setUint16(0, isLittleEndian ? 0x4949 : 0x4d4d);
  view.setUint16(2, 42, isLittleEndian);
  view.setUint32(4, 8, isLittleEndian);
  writeDirectory(8, [
    [0x8769, 4, [100]],
    [0x8825, 4, [300]],
  ]);
  writeDirectory(100, exif);
  writeDirectory(300, gps);
  return new Uint8Array(view.buffer);
}

/**
 * The segment length includes its own 2 bytes and the 6 of the identifier: a block of 600 bytes
 * gives 608, written as 2 and 96. The frame header behind the block states 480 rows (256 + 224)
 * and 640 columns (2 * 256 + 128).
 */
function inJpeg(tiff: Uint8Array): Uint8Array {
  const length = tiff.length + 8;
  const identifier = [0x45, 0x78, 0x69, 0x66, 0, 0];
  const frame = [0xff, 0xc0, 0, 8, 8, 1, 224, 2, 128, 3];
  return Uint8Array.from([
    0xff,
    0xd8,
    0xff,
    0xe1,
    length >> 8,
    length & 0xff,
    ...identifier,
    ...tiff,
    ...frame,
    0xff,
    0xd9,
  ]);
}

/**
 * A chunk's length counts its data alone, without the name and the checksum. The checksum is left
 * at zero, because `findInPng` doesn't compare it.
 */
function inPng(tiff: Uint8Array): Uint8Array {
  const chunk = (name: string, data: Iterable<number>) => {
    const bytes = [...data];
    return [
      0,
      0,
      bytes.length >> 8,
      bytes.length & 0xff,
      ...new TextEncoder().encode(name),
      ...bytes,
      0,
      0,
      0,
      0,
    ];
  };
  const header = [0, 0, 2, 128, 0, 0, 1, 224, 8, 2, 0, 0, 0];
  const signature = [137, 80, 78, 71, 13, 10, 26, 10];
  return Uint8Array.from([
    ...signature,
    ...chunk('IHDR', header),
    ...chunk('eXIf', tiff),
    ...chunk('IEND', []),
  ]);
}

const time = (value: string): Field => [0x9003, 2, value];
const offset = (value: string): Field => [0x9011, 2, value];
const latitude = (parts: number[], reference = 'N'): Field[] => [
  [1, 2, reference],
  [2, 5, parts],
];
const longitude = (parts: number[], reference = 'E'): Field[] => [
  [3, 2, reference],
  [4, 5, parts],
];
const halfPast52 = [52, 1, 30, 1, 0, 1];
/**
 * 14:30 at two hours ahead of UTC is 12:30 UTC.
 */
const taken = [time('2024:05:01 14:30:00'), offset('+02:00')];
const place = [...latitude(halfPast52), ...longitude([13, 1, 15, 1, 0, 1], 'W')];

describe('readPhotoExif', () => {
  it.each([
    ['from a little-endian block in a JPEG', inJpeg(buildTiff(taken, place))],
    ['from a big-endian block in a JPEG', inJpeg(buildTiff(taken, place, false))],
    ['from a PNG', inPng(buildTiff(taken, place))],
  ])('reads the time and position %s', (_name, bytes) => {
    expect(readPhotoExif(bytes)).toEqual({
      capturedAt: '2024-05-01T12:30:00.000Z',
      gps: { latitude: 52.5, longitude: -13.25, accuracy: null, measuredAt: null, source: 'EXIF' },
    });
  });

  // The first case lacks the offset, and the 15 hours exceed the accepted 14. 30 February and the
  // hour 24 would roll over to another day. Midnight at the start of the year 0 falls into the
  // year before once the two hours are subtracted.
  it.each([
    ['without a UTC offset', [time('2024:05:01 14:30:00')]],
    ['for 30 February', [time('2024:02:30 10:00:00'), offset('+00:00')]],
    ['for the hour 24', [time('2024:05:01 24:00:00'), offset('+00:00')]],
    ['with an offset of 15 hours', [time('2024:05:01 14:30:00'), offset('+15:00')]],
    ['before the year 0', [time('0000:01:01 00:00:00'), offset('+02:00')]],
  ])('returns no time %s', (_name, exif) => {
    expect(readPhotoExif(inJpeg(buildTiff(exif, [])))).toEqual(nothing);
  });

  it('reads a time without a UTC offset in the device’s time zone if the caller asks for it', () => {
    const bytes = inJpeg(buildTiff([time('2024:05:01 14:30:00')], []));
    // Built from local parts (month 4 is May), so the expectation holds in whatever time zone the
    // test runs.
    const capturedAt = new Date(2024, 4, 1, 14, 30).toISOString();
    expect(readPhotoExif(bytes, true)).toEqual({ capturedAt, gps: null });
    expect(readPhotoExif(inJpeg(buildTiff(taken, [])), true).capturedAt).toBe('2024-05-01T12:30:00.000Z');
  });

  it.each([
    ['a latitude with 60 minutes', latitude([52, 1, 60, 1, 0, 1])],
    ['a zero denominator', latitude([52, 0, 30, 1, 0, 1])],
    ['zero divided by zero', latitude([0, 0, 30, 1, 0, 1])],
    ['a latitude of only two numbers', latitude([52, 1, 30, 1])],
    ['an unknown hemisphere', latitude(halfPast52, 'X')],
    ['a latitude of 91 degrees', latitude([91, 1, 0, 1, 0, 1])],
    ['a missing latitude', []],
  ])('returns no position for %s', (_name, fields) => {
    // The longitude is valid, so the latitude alone must make the whole position null.
    expect(readPhotoExif(inJpeg(buildTiff([], [...fields, ...longitude(halfPast52)])))).toEqual(nothing);
  });
});

describe('writePhotoExif', () => {
  // A start marker, one segment of 4 bytes after its marker, and an end marker.
  const jpeg = Uint8Array.from([0xff, 0xd8, 0xff, 0xe0, 0, 4, 1, 2, 0xff, 0xd9]);
  const fix: GpsFix = {
    latitude: 48.85837,
    longitude: -13.25,
    accuracy: 4,
    measuredAt: '2024-05-01T12:34:00.000Z',
    source: 'GEOLOCATION_API',
  };

  it('inserts the time and position before all existing metadata', () => {
    const photo = writePhotoExif(jpeg, '2024-05-01T12:34:56.789Z', fix);
    // 2 bytes of marker, 2 of length, 6 of identifier and 202 of data make 212. The stated length
    // of 210 leaves out the marker.
    expect(photo.length).toBe(jpeg.length + 212);
    expect([...photo.subarray(0, 6)]).toEqual([0xff, 0xd8, 0xff, 0xe1, 0, 210]);
    expect([...photo.subarray(214)]).toEqual([...jpeg.subarray(2)]);
    const block = findExifPayload(photo) ?? new Uint8Array();
    // The block is a view into the photo, so its own offset has to be passed on.
    const view = new DataView(block.buffer, block.byteOffset);
    const rationals = Array.from({ length: 12 }, (_, index) => view.getUint32(154 + 4 * index, true));
    // 48.85837 degrees are 48 degrees, 51 minutes and 30.132 seconds, the last stored as 301,320 /
    // 10,000. The sign of the longitude is in the hemisphere letter, not here.
    expect(rationals).toEqual([48, 1, 51, 1, 301_320, 10_000, 13, 1, 15, 1, 0, 10_000]);
    expect(new TextDecoder().decode(block.subarray(72, 99))).toBe('2024:05:01 12:34:56\0+00:00\0');
    const read = readPhotoExif(photo);
    expect(read.capturedAt).toBe('2024-05-01T12:34:56.000Z');
    expect(read.gps?.latitude).toBeCloseTo(48.85837, 7);
    expect(read.gps?.longitude).toBe(-13.25);
  });

  it('omits an unknown position', () => {
    const photo = writePhotoExif(jpeg, '2024-05-01T12:34:56.789Z');
    const block = findExifPayload(photo) ?? new Uint8Array();
    // The block keeps its full length, but its root directory has one entry, and the area for the
    // position stays zero.
    expect([block.length, block[8], Math.max(...block.subarray(100))]).toEqual([202, 1, 0]);
    expect(readPhotoExif(photo)).toEqual({ capturedAt: '2024-05-01T12:34:56.000Z', gps: null });
  });
});

it.each([
  ['JPEG', inJpeg],
  ['PNG', inPng],
])('findExifPayload returns a complete block, and null for an incomplete one: %s', (_name, wrap) => {
  const block = buildTiff(taken, place);
  const photo = wrap(block);
  expect(findExifPayload(photo)).toEqual(block);
  // The block starts at byte 12 of the JPEG and 41 of the PNG, so a file cut to 600 bytes lacks
  // the end of it.
  expect(findExifPayload(photo.subarray(0, block.length))).toBeNull();
});

describe('damaged photos', () => {
  const blocks = [buildTiff(taken, place), buildTiff(taken, place, false)];

  it('are read without errors, and never beyond their end', () => {
    // Here the block is cut before it is wrapped, so the JPEG is intact and the damage reaches the
    // TIFF code. Cutting finished files mostly stops at the container.
    const cutBlocks = blocks.flatMap((block) => cutEverywhere(block).map(inJpeg));
    const samples = [...blocks.map(inJpeg), ...blocks.map(inPng)];
    const files = [
      ...cutBlocks,
      ...samples.flatMap(cutEverywhere),
      ...samples.flatMap((sample) => damage(sample, 5000)),
    ];
    expect(files.flatMap(findFaults).slice(0, 3)).toEqual([]);
  });

  it('are read in linear time, even if they contain only fill bytes', () => {
    // Fill bytes are skipped one at a time, so this is the longest walk through a file of this
    // size.
    const fill = new Uint8Array(32 * 1024 * 1024).fill(0xff);
    fill[1] = 0xd8;
    const started = performance.now();
    expect(findFaults(fill)).toEqual([]);
    expect(performance.now() - started).toBeLessThan(30_000);
  });

  // The lengths run from 0 to one less than the original, so the complete file isn't among the
  // copies.
  function cutEverywhere(bytes: Uint8Array): Uint8Array[] {
    return Array.from(bytes, (_, length) => bytes.slice(0, length));
  }

  /** Returns copies with some bytes changed, moved or removed. The changes are the same in every run. */
  function damage(sample: Uint8Array, count: number): Uint8Array[] {
    const random = seededRandom(sample.length);
    const telling = [0, 1, 2, 8, 0x7f, 0x80, 0xd8, 0xe1, 0xfe, 0xff];
    return Array.from({ length: count }, () => {
      // About one copy in four is also cut at a random length, which may be 0.
      const copy = sample.slice(0, random(4) ? undefined : random(sample.length));
      // Makes one to six changes.
      for (let change = random(6); change >= 0; change -= 1) {
        const position = random(copy.length);
        // The first bytes decide how the others are read, so they are changed more often.
        const target = random(2) ? position : position % 64;
        // Moving the tail towards the front removes bytes there, and moving it back repeats some.
        // The length stays the same.
        if (random(8) === 0) copy.copyWithin(target, position);
        else copy.fill(telling[random(telling.length)] ?? 0, target, target + 1 + random(4));
      }
      return copy;
    });
  }

  function findFaults(bytes: Uint8Array): string[] {
    // Surrounds the file with different bytes: code that reads beyond its end then returns different results.
    const outcomes = [0x00, 0x2a].map((surroundings) => {
      const room = new Uint8Array(bytes.length + 128).fill(surroundings);
      // The file then starts at byte 64 of its buffer, which also exposes code that ignores a
      // view's offset.
      room.set(bytes, 64);
      return describeOutcome(room.subarray(64, 64 + bytes.length));
    });
    const [first = '', second] = outcomes;
    return first === second && !first.startsWith('fault')
      ? []
      : [`${first} / ${second}: ${bytes.subarray(0, 40)}`];
  }

  function describeOutcome(bytes: Uint8Array): string {
    try {
      const { capturedAt, gps } = readPhotoExif(bytes);
      const isSound =
        utcTimestamp.nullable().safeParse(capturedAt).success && ExifGpsFix.nullable().safeParse(gps).success;
      const payload = findExifPayload(bytes);
      // The length and last byte of the payload are part of the outcome, so a wrongly bounded
      // payload shows up even if no value is read from it.
      return `${isSound ? '' : 'fault: '}${JSON.stringify([capturedAt, gps, payload?.length, payload?.at(-1), readSize(bytes)])}`;
    } catch (error) {
      return `fault: ${error}`;
    }
  }

  function readSize(bytes: Uint8Array): unknown {
    try {
      return readImageSize(bytes);
    } catch (error) {
      // Refusing a damaged image with this error is a regular outcome. Other errors reach
      // `describeOutcome` and count as faults.
      if (error instanceof Error && error.message === 'PHOTO_FORMAT_INVALID') return 'refused';
      throw error;
    }
  }

  function seededRandom(seed: number): (below: number) => number {
    let state = seed;
    return (below) => {
      // `Math.imul` keeps the low 32 bits exactly, and the shift makes the state unsigned. The
      // quotient below is then at least 0 and less than 1, so results run from 0 to `below - 1`.
      state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
      return Math.floor((state / 2 ** 32) * below);
    };
  }
});
