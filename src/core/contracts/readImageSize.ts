export interface ImageSize {
  width: number;
  height: number;
  mime: 'image/png' | 'image/jpeg';
}

/** Reads the size and format of a picture from its header. Throws "PHOTO_FORMAT_INVALID" if that fails. */
export function readImageSize(bytes: Uint8Array): ImageSize {
  const size = readPngSize(bytes) ?? readJpegSize(bytes);
  if (!size) throw new Error('PHOTO_FORMAT_INVALID');
  return size;
}

export function isPng(bytes: Uint8Array): boolean {
  return [137, 80, 78, 71, 13, 10, 26, 10].every((byte, index) => bytes[index] === byte);
}

export function isJpeg(bytes: Uint8Array): boolean {
  return bytes[0] === 0xff && bytes[1] === 0xd8;
}

/** A view that is limited to these bytes, even if their buffer is larger. */
export function viewOf(bytes: Uint8Array): DataView {
  return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
}

function readPngSize(bytes: Uint8Array): ImageSize | null {
  if (bytes.length < 24 || !isPng(bytes)) return null;
  const view = viewOf(bytes);
  return { width: view.getUint32(16), height: view.getUint32(20), mime: 'image/png' };
}

const startOfScan = 0xda;
const endOfImage = 0xd9;

function readJpegSize(bytes: Uint8Array): ImageSize | null {
  if (!isJpeg(bytes)) return null;
  const view = viewOf(bytes);
  let position = 2;
  while (position + 4 <= bytes.length && bytes[position] === 0xff) {
    while (bytes[position] === 0xff) position += 1;
    const marker = bytes[position];
    position += 1;
    if (marker === undefined || marker === startOfScan || marker === endOfImage) return null;
    if (marker >= 0xd0 && marker <= 0xd8) continue;
    if (position + 2 > bytes.length) return null;
    const length = view.getUint16(position);
    if (length < 2 || position + length > bytes.length) return null;
    if (isFrame(marker) && length >= 8)
      return {
        width: view.getUint16(position + 5),
        height: view.getUint16(position + 3),
        mime: 'image/jpeg',
      };
    position += length;
  }
  return null;
}

/** Whether a marker starts a frame: 0xC0 to 0xCF do, except three with other meanings. */
function isFrame(marker: number): boolean {
  return marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
}
