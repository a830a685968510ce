export interface PictureSize {
  readonly width: number;
  readonly height: number;
}

/** Size of a stored photo, and the heights of the picture and of the caption band below it, in pixels. */
export interface PhotoLayout extends PictureSize {
  readonly pictureHeight: number;
  readonly bandHeight: number;
}

export const THUMBNAIL_WIDTH = 240;

/** Scales a picture so that it fits into a square of `longSide` with its caption band. Never enlarges it. */
export function layOutPhoto(picture: PictureSize, longSide: number, lineCount: number): PhotoLayout {
  const bandHeight = bandHeightOf(lineCount);
  const { width, height: pictureHeight } = scaleSize(picture, photoScale(picture, longSide, lineCount));
  return { width, height: pictureHeight + bandHeight, pictureHeight, bandHeight };
}

/** Returns the factor by which the picture is scaled down for the stored photo, at most 1. */
export function photoScale({ width, height }: PictureSize, longSide: number, lineCount: number): number {
  return Math.min(1, (longSide - bandHeightOf(lineCount)) / Math.max(width, height));
}

export function layOutThumbnail(photo: PictureSize): PictureSize {
  return scaleSize(photo, Math.min(1, THUMBNAIL_WIDTH / photo.width));
}

function bandHeightOf(lineCount: number): number {
  return lineCount > 0 ? Math.max(180, 40 * lineCount + 20) : 0;
}

function scaleSize({ width, height }: PictureSize, scale: number): PictureSize {
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  };
}
