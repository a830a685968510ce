import type { Surface } from './canvasToJpeg.ts';
import { decodePicture, type PictureFile } from './decodePicture.ts';
import { layOutPhoto, type PhotoLayout, photoScale } from './layOutPhoto.ts';
import { type Pen, withSurface } from './withSurface.ts';

const BAND_COLOR = '#102c21';
const MARGIN = 12;

/** Decodes a picture, draws it with its caption lines, and passes the drawn photo to `work`. */
export async function withDrawnPhoto<Result>(
  file: PictureFile,
  longSide: number,
  lines: readonly string[],
  work: (surface: Surface, layout: PhotoLayout) => Promise<Result>,
): Promise<Result> {
  const picture = await decodePicture(file, photoScale(file.header, longSide, lines.length));
  try {
    const layout = layOutPhoto(picture.size, longSide, lines.length);
    return await withSurface(layout, (surface, pen) => {
      drawPhoto(pen, picture.image, layout, lines);
      picture.close(); // Frees memory for the encoders that follow.
      return work(surface, layout);
    });
  } finally {
    picture.close();
  }
}

/** Draws the picture, and below it the band with the caption lines. */
export function drawPhoto(
  pen: Pen,
  picture: CanvasImageSource,
  { width, height, pictureHeight, bandHeight }: PhotoLayout,
  lines: readonly string[],
): void {
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, width, height);
  pen.drawImage(picture, 0, 0, width, pictureHeight);
  if (bandHeight === 0) return;

  pen.fillStyle = BAND_COLOR;
  pen.fillRect(0, pictureHeight, width, bandHeight);
  const fontSize = Math.max(14, Math.min(30, Math.floor(width / 35)));
  const lineHeight = fontSize + 10;
  pen.fillStyle = '#fff';
  pen.font = `${fontSize}px sans-serif`;
  for (const [index, line] of lines.entries()) {
    pen.fillText(line, MARGIN, pictureHeight + lineHeight * (index + 1), width - 2 * MARGIN);
  }
}
