import { canvasToJpeg } from './canvasToJpeg.ts';
import { withDrawnPhoto } from './drawPhoto.ts';
import { type InputLimits, readPicture } from './readPicture.ts';

const LONG_SIDE = 1200;
const QUALITY = 0.8;

/** A small copy to look at: the browser would decode the original whole, which a phone's memory may not hold. */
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
