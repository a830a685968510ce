import type { ImageSize } from '../core/contracts/readImageSize.ts';
import type { PictureSize } from './layOutPhoto.ts';

/** A picked file, read. */
export interface PictureFile {
  readonly bytes: Uint8Array<ArrayBuffer>;
  readonly header: ImageSize;
}

/** A picture turned upright, as its file asks. `close` gives its memory back. */
export interface DecodedPicture {
  readonly image: ImageBitmap | VideoFrame;
  /** The size of the whole picture; `image` may hold it smaller. */
  readonly size: PictureSize;
  readonly close: () => void;
}

// The scales at which a JPEG can be decoded without ever making its full size.
const DECODE_SCALES = [1 / 8, 1 / 4, 1 / 2];

/** Decodes a picture just large enough to be drawn at `scale`: 64 million pixels would end a phone's tab. */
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
  // Whether the file asks for a quarter turn shows only afterwards: the width gets what the longer side needs.
  const options: ImageBitmapOptions =
    scale < 1
      ? { resizeWidth: Math.ceil(Math.max(header.width, header.height) * scale), resizeQuality: 'high' }
      : {};
  const image = await createImageBitmap(new Blob([bytes]), options);
  return { image, size: turnLike(header, image), close: () => image.close() };
}

/** The header tells the size as stored; the decoded picture stands upright. */
function turnLike({ width, height }: PictureSize, upright: PictureSize): PictureSize {
  const isTurned = width > height !== upright.width > upright.height;
  return isTurned ? { width: height, height: width } : { width, height };
}
