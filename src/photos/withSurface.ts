import type { Surface } from './canvasToJpeg.ts';
import type { PictureSize } from './layOutPhoto.ts';

export type Pen = OffscreenCanvasRenderingContext2D | CanvasRenderingContext2D;

// Keeps the canvas in main memory instead of on the graphics card, since it is encoded immediately after drawing.
const PEN_OPTIONS: CanvasRenderingContext2DSettings = { willReadFrequently: true };

/** Passes a canvas to `work` and frees its memory as soon as `work` has ended. */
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
