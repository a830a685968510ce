import type { PictureSize } from './layOutPhoto.ts';

/** A picture has too many pixels, or none. */
export class PictureSizeError extends Error {
  readonly size: PictureSize;

  constructor({ width, height }: PictureSize) {
    super('PHOTO_PIXELS');
    this.size = { width, height };
  }
}
