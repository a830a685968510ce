import type { PictureSize } from './layOutPhoto.ts';

/** The picture has too many pixels, none at all, or a side that is too long. */
export class PictureSizeError extends Error {
  readonly size: PictureSize;

  constructor({ width, height }: PictureSize) {
    super('PHOTO_PIXELS');
    this.size = { width, height };
  }
}
