import type { ImageSize } from '../core/contracts/readImageSize.ts';
import type { PictureSize } from './layOutPhoto.ts';

/** The content of a picked file. */
export interface PictureFile {
  readonly bytes: Uint8Array<ArrayBuffer>;
  readonly header: ImageSize;
}

/** A decoded picture, already rotated as its EXIF data demands. `close` frees its memory. */
export interface DecodedPicture {
  readonly image: ImageBitmap | VideoFrame;
  /** Size of the original picture. `image` may be smaller. */
  readonly size: PictureSize;
  readonly close: () => void;
}

// Scales at which a JPEG can be decoded without creating the full-size picture first.
const DECODE_SCALES = [1 / 8, 1 / 4, 1 / 2];

/** Decodes a picture just large enough to be drawn at `scale`: 64 million pixels would crash the tab on a phone. */
export async function decodePicture(file: PictureFile, scale: number): Promise<DecodedPicture> {
  try {
    return typeof ImageDecoder === 'function'
      ? await decodeScaled(file, scale)
      : await decodeAndScale(file, scale);
  } catch {
    throw new Error('PHOTO_FORMAT_INVALID');
  }
}

async function decodeScaled({ bytes, header }: PictureFile, scale: number): Promise<DecodedPicture> {
  const decodeScale = DECODE_SCALES.find((candidate) => candidate >= scale) ?? 1;
  const decoder = new ImageDecoder({
    type: header.mime,
    data: bytes,
    desiredWidth: Math.ceil(header.width * decodeScale),
    desiredHeight: Math.ceil(header.height * decodeScale),
  });
  try {
    const { image } = await decoder.decode();
    const size = turnLike(header, { width: image.displayWidth, height: image.displayHeight });
    return { image, size, close: () => image.close() };
  } finally {
    decoder.close();
  }
}

async function decodeAndScale({ bytes, header }: PictureFile, scale: number): Promise<DecodedPicture> {
  // Whether the browser rotates the picture by 90° is only known after decoding, so make the width sufficient for
  // the longer side.
  const options: ImageBitmapOptions =
    scale < 1
      ? { resizeWidth: Math.ceil(Math.max(header.width, header.height) * scale), resizeQuality: 'high' }
      : {};
  const image = await createImageBitmap(new Blob([bytes]), options);
  return { image, size: turnLike(header, image), close: () => image.close() };
}

/** Returns the size of the upright picture. The file's header contains the size before the rotation. */
function turnLike({ width, height }: PictureSize, upright: PictureSize): PictureSize {
  const isTurned = width > height !== upright.width > upright.height;
  return isTurned ? { width: height, height: width } : { width, height };
}
