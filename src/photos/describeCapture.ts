import { filterFreshGpsFix, type GpsFix } from '../core/contracts/photos.ts';
import { type CaptionContent, captionLines } from './captionLines.ts';

export interface CameraShot extends Omit<CaptionContent, 'gps'> {
  /** The position last measured for this photo. */
  readonly gps: GpsFix | null;
  /** Whether the user wants the caption band. */
  readonly watermark: boolean;
}

/** Time, place and caption of a camera photo, the same for the form that shows them and the photo that carries them. */
export function describeCapture(shot: CameraShot) {
  const { capturedAt } = shot;
  const gps = filterFreshGpsFix(shot.gps, Date.parse(capturedAt));
  return { capturedAt, gps, lines: shot.watermark ? captionLines({ ...shot, gps }) : [] };
}
