import { filterFreshGpsFix, type GpsFix } from '../core/contracts/photos.ts';
import { type CaptionContent, captionLines } from './captionLines.ts';

export interface CameraShot extends Omit<CaptionContent, 'gps'> {
  /** The last position measured for this photo. */
  readonly gps: GpsFix | null;
  /** Whether the user wants the caption band. */
  readonly watermark: boolean;
}

/** Returns time, position and caption of a camera photo. Form and stored photo both use it, so that they agree. */
export function describeCapture(shot: CameraShot) {
  const { capturedAt } = shot;
  const gps = filterFreshGpsFix(shot.gps, Date.parse(capturedAt));
  return { capturedAt, gps, lines: shot.watermark ? captionLines({ ...shot, gps }) : [] };
}
