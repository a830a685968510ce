export type Surface = OffscreenCanvas | HTMLCanvasElement;

export async function canvasToJpeg(surface: Surface, quality: number): Promise<Blob> {
  const jpeg = await encode(surface, { type: 'image/jpeg', quality }).catch(() => null);
  if (jpeg === null) throw new Error('PHOTO_PROCESS_FAILED');
  return jpeg;
}

function encode(surface: Surface, options: { type: string; quality: number }): Promise<Blob | null> {
  if ('convertToBlob' in surface) return surface.convertToBlob(options);
  return new Promise((resolve) => surface.toBlob(resolve, options.type, options.quality));
}
