/*
 * Reads the capture time and position from the EXIF data of JPEG and PNG files, and writes them
 * into JPEGs. Reading first finds the block in the container, then checks the TIFF header, and
 * then follows the root directory to the EXIF and GPS directories. Every directory lookup goes
 * through `findValue`, which checks bounds before a value is read, so damaged input ends in null
 * instead of an exception. Writing fills a block of fixed size and layout, in little-endian order,
 * and puts it directly behind the start marker. `findInJpeg` returns the first EXIF block, so the
 * inserted one takes precedence over an older one.
 */
import type { ExifGpsFix, GpsFix } from './photos.ts';
import { isJpeg, isPng, viewOf } from './readImageSize.ts';

// EXIF data is a small TIFF file: directories of entries, each with a tag, a type, a count, and a value or its
// offset.

const exifDirectoryTag = 0x8769;
const gpsDirectoryTag = 0x8825;
const captureTimeTag = 0x9003;
const captureOffsetTag = 0x9011;
const latitudeTags = { reference: 1, value: 2 };
const longitudeTags = { reference: 3, value: 4 };

/** The types of values, with the size of one element in bytes. */
const ascii = { type: 2, size: 1 };
const long = { type: 4, size: 4 };
const rational = { type: 5, size: 8 };
/**
 * The fields of `ascii` are plain numbers, so `long` and `rational` have this type too.
 */
type ValueType = typeof ascii;

export interface PhotoExif {
  capturedAt: string | null;
  gps: ExifGpsFix | null;
}

/**
 * Reads when and where a photo was taken. Missing or damaged values become null, and so does a time without a UTC
 * offset, unless `assumesDeviceZone` is set.
 */
export function readPhotoExif(bytes: Uint8Array, assumesDeviceZone = false): PhotoExif {
  const payload = findExifPayload(bytes);
  const tiff = payload && openTiff(payload);
  if (!tiff) return { capturedAt: null, gps: null };
  // A missing directory entry is read as 0, which `findValue` refuses as a directory, so the
  // values in it become null without a separate check.
  const root = tiff.view.getUint32(4, tiff.isLittleEndian);
  return {
    capturedAt: readCaptureTime(tiff, readLong(tiff, root, exifDirectoryTag), assumesDeviceZone),
    gps: readPosition(tiff, readLong(tiff, root, gpsDirectoryTag)),
  };
}

/** Returns the EXIF data of a JPEG or PNG as a view into the file. Null if there is none. */
export function findExifPayload(bytes: Uint8Array): Uint8Array | null {
  if (isJpeg(bytes)) return findInJpeg(bytes);
  if (isPng(bytes)) return findInPng(bytes);
  return null;
}

const exifIdentifier = [0x45, 0x78, 0x69, 0x66, 0, 0];

function findInJpeg(bytes: Uint8Array): Uint8Array | null {
  const view = viewOf(bytes);
  // Skips the start marker. From here on, `position` is at the 0xff that introduces a segment.
  let position = 2;
  while (position + 4 <= bytes.length && bytes[position] === 0xff) {
    const marker = bytes[position + 1];
    // A marker may be preceded by any number of 0xff fill bytes.
    if (marker === 0xff) {
      position += 1;
      continue;
    }
    const isLastHeader = marker === 0xda || marker === 0xd9;
    const length = view.getUint16(position + 2);
    const end = position + 2 + length;
    // The length includes its own 2 bytes, so a smaller one is invalid. After the two marker bytes
    // 0xda and 0xd9, no further headers are searched.
    if (isLastHeader || length < 2 || end > bytes.length) return null;
    const isExif = marker === 0xe1 && length >= 8 && startsWith(bytes, position + 4, exifIdentifier);
    // Skips 2 bytes of marker, 2 of length and 6 of identifier. A segment at 2 with the length 210
    // gives the bytes 12 to 213.
    if (isExif) return bytes.subarray(position + 10, end);
    position = end;
  }
  return null;
}

const pngExifChunk = [0x65, 0x58, 0x49, 0x66];

function findInPng(bytes: Uint8Array): Uint8Array | null {
  const view = viewOf(bytes);
  // Skips the signature. Each chunk has 12 bytes besides its data: length, name and checksum.
  let position = 8;
  while (position + 12 <= bytes.length) {
    const length = view.getUint32(position);
    if (length > bytes.length - position - 12) return null;
    if (startsWith(bytes, position + 4, pngExifChunk))
      return bytes.subarray(position + 8, position + 8 + length);
    position += length + 12;
  }
  return null;
}

/**
 * Beyond the end, `bytes` yields undefined, which equals no expected byte, so short input gives
 * false.
 */
function startsWith(bytes: Uint8Array, position: number, expected: readonly number[]): boolean {
  return expected.every((byte, index) => bytes[position + index] === byte);
}

interface Tiff {
  view: DataView;
  isLittleEndian: boolean;
}

function openTiff(payload: Uint8Array): Tiff | null {
  if (payload.length < 8) return null;
  const view = viewOf(payload);
  // Read without knowing the byte order, which is possible because both bytes of either mark are
  // equal.
  const byteOrder = view.getUint16(0);
  const isLittleEndian = byteOrder === 0x4949;
  if (!isLittleEndian && byteOrder !== 0x4d4d) return null;
  return view.getUint16(2, isLittleEndian) === 42 ? { view, isLittleEndian } : null;
}

interface Value {
  position: number;
  count: number;
}

/** Finds the value of a directory entry. Returns null unless the whole value lies within the data. */
function findValue(tiff: Tiff, directory: number, tag: number, value: ValueType, most: number): Value | null {
  const { view, isLittleEndian } = tiff;
  // The first 8 bytes are the header, so no directory can start there. This also catches the 0
  // that `readLong` returns for a missing entry.
  if (directory < 8 || directory > view.byteLength - 2) return null;
  const entryCount = view.getUint16(directory, isLittleEndian);
  // Ensures that all entries lie within the data before the loop reads them. In a block of 600
  // bytes, a directory at 100 can have at most 41.
  if (entryCount > Math.floor((view.byteLength - directory - 2) / 12)) return null;
  for (let index = 0; index < entryCount; index += 1) {
    const entry = directory + 2 + 12 * index;
    const isWanted =
      view.getUint16(entry, isLittleEndian) === tag &&
      view.getUint16(entry + 2, isLittleEndian) === value.type;
    // An entry with the right tag but another type is passed over. The first full match decides,
    // even if its value turns out to be unusable.
    if (!isWanted) continue;
    const count = view.getUint32(entry + 4, isLittleEndian);
    // The limit keeps a damaged count from causing a huge read.
    if (count < 1 || count > most) return null;
    const length = count * value.size;
    // A value of up to 4 bytes is in the entry itself. Otherwise the entry holds its offset from
    // the start of the block.
    const position = length <= 4 ? entry + 8 : view.getUint32(entry + 8, isLittleEndian);
    // If the value is longer than the whole block, the right side is negative and the result is
    // null.
    return position <= view.byteLength - length ? { position, count } : null;
  }
  return null;
}

function readLong(tiff: Tiff, directory: number, tag: number): number {
  const value = findValue(tiff, directory, tag, long, 1);
  return value ? tiff.view.getUint32(value.position, tiff.isLittleEndian) : 0;
}

function readText(tiff: Tiff, directory: number, tag: number): string {
  const value = findValue(tiff, directory, tag, ascii, 32);
  if (!value) return '';
  const codes = Array.from({ length: value.count }, (_, index) => tiff.view.getUint8(value.position + index));
  // Drops the terminating zero and whatever follows it. The `s` flag makes the dot match line
  // breaks too.
  return String.fromCharCode(...codes).replace(/\0.*$/s, '');
}

/** Returns the time in UTC. The camera's local time alone is ambiguous, so the UTC offset is normally needed. */
function readCaptureTime(tiff: Tiff, directory: number, assumesDeviceZone: boolean): string | null {
  const time = /^(\d{4}):(\d\d):(\d\d) (\d\d:\d\d:\d\d)$/.exec(readText(tiff, directory, captureTimeTag));
  const offset = /^[+-](0\d|1[0-4]):[0-5]\d$/.exec(readText(tiff, directory, captureOffsetTag));
  // With `assumesDeviceZone`, a malformed offset is treated like a missing one. A valid offset
  // still takes precedence.
  if (!time || !(offset || assumesDeviceZone)) return null;
  const [, year, month, day, clock] = time;
  // Has the exact form of `toISOString`, milliseconds included, because the two are compared
  // below.
  const local = `${year}-${month}-${day}T${clock}.000`;
  // Read as UTC merely to check the calendar date and clock. The result is computed separately,
  // with the real offset.
  const localMoment = Date.parse(`${local}Z`);
  // `Date.parse` accepts 30 February as a day in March.
  if (Number.isNaN(localMoment) || new Date(localMoment).toISOString() !== `${local}Z`) return null;
  // A text without an offset is read in the device's time zone.
  const capturedAt = new Date(local + (offset?.[0] ?? '')).toISOString();
  // Applying the offset can leave the years 0 to 9999. `toISOString` then starts with a sign and
  // has six digits for the year.
  const hasFourDigitYear = /^\d/.test(capturedAt);
  return hasFourDigitYear ? capturedAt : null;
}

function readPosition(tiff: Tiff, directory: number): ExifGpsFix | null {
  const latitude = readCoordinate(tiff, directory, latitudeTags, ['N', 'S'], 90);
  const longitude = readCoordinate(tiff, directory, longitudeTags, ['E', 'W'], 180);
  // Half a position is useless, so one missing coordinate discards both.
  if (latitude === null || longitude === null) return null;
  return { latitude, longitude, accuracy: null, measuredAt: null, source: 'EXIF' };
}

function readCoordinate(
  tiff: Tiff,
  directory: number,
  tags: typeof latitudeTags,
  [positive, negative]: readonly [string, string],
  limit: number,
): number | null {
  const value = findValue(tiff, directory, tags.value, rational, 3);
  const reference = readText(tiff, directory, tags.reference);
  // A shorter value passes the limit in `findValue`, so the count of exactly three is checked
  // here, before reading 24 bytes.
  if (value?.count !== 3 || (reference !== positive && reference !== negative)) return null;
  const degrees = readRational(tiff, value.position);
  const minutes = readRational(tiff, value.position + 8);
  const seconds = readRational(tiff, value.position + 16);
  // 52/1, 30/1 and 0/1 give 52 + 30/60 + 0/3600 = 52.5. The parts are unsigned, so no lower limit
  // is needed.
  const coordinate = degrees + minutes / 60 + seconds / 3600;
  // A zero denominator makes the coordinate infinite or NaN, so that one of these comparisons fails.
  if (!(minutes < 60 && seconds < 60 && coordinate <= limit)) return null;
  return reference === negative ? -coordinate : coordinate;
}

function readRational({ view, isLittleEndian }: Tiff, position: number): number {
  return view.getUint32(position, isLittleEndian) / view.getUint32(position + 4, isLittleEndian);
}

// Offsets within the block that `writePhotoExif` inserts.
const blockLength = 202;
const rootDirectory = 8;
/**
 * A directory takes 2 bytes, 12 for each entry, and 4 for the offset of a next one. The root with
 * two entries thus ends at 8 + 2 + 24 + 4 = 38.
 */
const exifDirectory = 40;
const captureTime = 72;
const captureOffset = 92;
/**
 * The time takes 20 bytes from 72 and the offset 7 from 92, which ends at 99.
 */
const gpsDirectory = 100;
/**
 * Four entries need 2 + 48 + 4 bytes from 100. Another entry would move both coordinates and
 * change `blockLength`.
 */
const latitudeValue = 154;
const longitudeValue = 178;

/** Returns the JPEG with its capture time, in UTC, and its position inserted before all existing metadata. */
export function writePhotoExif(
  jpeg: Uint8Array,
  capturedAt: string,
  fix?: GpsFix | null,
): Uint8Array<ArrayBuffer> {
  // The marker, the length and the identifier, without the start marker of the file.
  const header = 10;
  const photo = new Uint8Array(jpeg.length + header + blockLength);
  photo.set(jpeg.subarray(0, 2));
  // The high byte of the length is fixed at 0, so `blockLength + 8`, now 210, must not exceed 255.
  photo.set([0xff, 0xe1, 0, blockLength + 8, ...exifIdentifier], 2);
  photo.set(buildTiff(capturedAt, fix), 2 + header);
  photo.set(jpeg.subarray(2), 2 + header + blockLength);
  return photo;
}

type Entry = [tag: number, value: ValueType, count: number, valueOrOffset: number];

/**
 * Relies on the new block being zero: this ends the texts, fills up the header's offset, and marks
 * each directory as having no successor.
 */
function buildTiff(capturedAt: string, fix?: GpsFix | null): Uint8Array {
  const block = new Uint8Array(blockLength);
  block.set([...codesOf('II'), 42, 0, rootDirectory]);
  const directories: Entry[] = [[exifDirectoryTag, long, 1, exifDirectory]];
  // Without a position, the root doesn't refer to a GPS directory, and its area stays empty.
  if (fix) directories.push([gpsDirectoryTag, long, 1, gpsDirectory]);
  writeDirectory(block, rootDirectory, directories);
  // TIFF requires ascending tags within a directory. The counts include the terminating zero: 19 +
  // 1 and 6 + 1 characters.
  writeDirectory(block, exifDirectory, [
    [captureTimeTag, ascii, 20, captureTime],
    [captureOffsetTag, ascii, 7, captureOffset],
  ]);
  // Turns `2024-05-01T12:34:56.789Z` into `2024:05:01 12:34:56`, so the milliseconds are lost. The
  // input must be in UTC, because the offset is written as `+00:00`.
  block.set(codesOf(capturedAt.slice(0, 19).replaceAll('-', ':').replace('T', ' ')), captureTime);
  block.set(codesOf('+00:00'), captureOffset);
  if (fix) writePosition(block, fix);
  return block;
}

/**
 * The hemisphere letter and its zero fit into the entry. As a little-endian number, the character
 * code puts the letter first and zeros behind it. The letter carries the sign, which
 * `toSexagesimal` drops.
 */
function writePosition(block: Uint8Array, { latitude, longitude }: GpsFix): void {
  writeDirectory(block, gpsDirectory, [
    [latitudeTags.reference, ascii, 2, (latitude < 0 ? 'S' : 'N').charCodeAt(0)],
    [latitudeTags.value, rational, 3, latitudeValue],
    [longitudeTags.reference, ascii, 2, (longitude < 0 ? 'W' : 'E').charCodeAt(0)],
    [longitudeTags.value, rational, 3, longitudeValue],
  ]);
  writeLongs(block, latitudeValue, toSexagesimal(latitude));
  writeLongs(block, longitudeValue, toSexagesimal(longitude));
}

function writeDirectory(block: Uint8Array, directory: number, entries: readonly Entry[]): void {
  const view = viewOf(block);
  view.setUint16(directory, entries.length, true);
  for (const [index, [tag, value, count, valueOrOffset]] of entries.entries()) {
    const entry = directory + 2 + 12 * index;
    view.setUint16(entry, tag, true);
    view.setUint16(entry + 2, value.type, true);
    // Count and value fill the last 8 of the entry's 12 bytes.
    writeLongs(block, entry + 4, [count, valueOrOffset]);
  }
}

function writeLongs(block: Uint8Array, position: number, numbers: readonly number[]): void {
  const view = viewOf(block);
  for (const [index, number] of numbers.entries()) view.setUint32(position + 4 * index, number, true);
}

function codesOf(text: string): number[] {
  return Array.from(text, (character) => character.charCodeAt(0));
}

/** Degrees, minutes and seconds, each as a numerator and a denominator. */
function toSexagesimal(coordinate: number): number[] {
  // Rounding the whole before splitting it carries over correctly: 12.99999999999 becomes 13
  // degrees, not 12 degrees, 59 minutes and 60 seconds.
  const tenThousandths = Math.round(Math.abs(coordinate) * 3600 * 10_000);
  const degrees = Math.floor(tenThousandths / 36_000_000);
  const minutes = Math.floor(tenThousandths / 600_000) % 60;
  // The remainder is below 600,000, so the seconds stay below 60, as `readCoordinate` demands.
  return [degrees, 1, minutes, 1, tenThousandths % 600_000, 10_000];
}
