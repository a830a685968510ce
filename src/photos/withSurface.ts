import type { Surface } from './canvasToJpeg.ts';
import type { PictureSize } from './layOutPhoto.ts';

export type Pen = OffscreenCanvasRenderingContext2D | CanvasRenderingContext2D;

// What is encoded right away is better drawn in main memory than on the graphics card.
const PEN_OPTIONS: CanvasRenderingContext2DSettings = { willReadFrequently: true };

/** Lends a drawing surface for as long as `work` runs, so that its memory is free again at once. */
export async function withSurface<Result>(
  size: PictureSize,
  work: (surface: Surface, pen: Pen) => Promise<Result>,
): Promise<Result> {
  const { surface, pen } = openSurface(size);
  try {
    if (!pen) throw new Error('PHOTO_PROCESS_FAILED');
    pen.imageSmoothingQuality = 'high';
    return await work(surface, pen);
  } finally {
    surface.width = 0;
    surface.height = 0;
  }
}

function openSurface({ width, height }: PictureSize): { surface: Surface; pen: Pen | null } {
  if (typeof OffscreenCanvas === 'function') {
    const surface = new OffscreenCanvas(width, height);
    return { surface, pen: surface.getContext('2d', PEN_OPTIONS) };
  }
  const surface = document.createElement('canvas');
  surface.width = width;
  surface.height = height;
  return { surface, pen: surface.getContext('2d', PEN_OPTIONS) };
}
