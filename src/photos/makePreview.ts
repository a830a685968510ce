import { canvasToJpeg } from './canvasToJpeg.ts';
import { withDrawnPhoto } from './drawPhoto.ts';
import { type InputLimits, readPicture } from './readPicture.ts';

const LONG_SIDE = 1200;
const QUALITY = 0.8;

/**
 * Creates a small copy for display. The browser would decode the whole original, which may exceed a phone's memory.
 */
export async function makePreview({
  file,
  policy,
}: {
  readonly file: Blob;
  readonly policy: InputLimits;
}): Promise<Blob> {
  const picture = await readPicture(file, policy);
  return withDrawnPhoto(picture, LONG_SIDE, [], (surface) => canvasToJpeg(surface, QUALITY));
}
