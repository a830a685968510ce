import type { PhotoPolicy } from '../core/contracts/photos.ts';
import { readImageSize } from '../core/contracts/readImageSize.ts';
import type { PictureFile } from './decodePicture.ts';
import { PictureSizeError } from './PictureSizeError.ts';
import { readBlobBytes } from './readBlobBytes.ts';

export type InputLimits = Pick<PhotoPolicy, 'inputMaxBytes' | 'inputMaxPixels'>;

const SHORTEST_SIDE = 64;

/**
 * Reads a picked file. Checks its size and header before anything is decoded, so that no picture exceeds the
 * memory.
 */
export async function readPicture(file: Blob, limits: InputLimits): Promise<PictureFile> {
  if (file.size > limits.inputMaxBytes) throw new Error('PHOTO_TOO_LARGE');
  const bytes = await readBlobBytes(file);
  const header = readImageSize(bytes);
  const pixels = header.width * header.height;
  if (pixels === 0 || pixels > limits.inputMaxPixels) throw new PictureSizeError(header);
  if (Math.min(header.width, header.height) < SHORTEST_SIDE) throw new Error('PHOTO_TOO_SMALL');
  return { bytes, header };
}
