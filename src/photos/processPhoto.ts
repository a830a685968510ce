import { parseOperationWire } from '../core/contracts/operations.ts';
import {
  DEFAULT_PHOTO_CAPTION,
  filterFreshGpsFix,
  type GpsFix,
  type PhotoCaption,
  type PhotoPolicy,
  type PhotoScope,
} from '../core/contracts/photos.ts';
import type { WorkObjectKind } from '../core/contracts/work.ts';
import type { PreparedPhoto } from '../offline/offlineTypes.ts';
import { captionLines } from './captionLines.ts';
import type { CameraPicture } from './preparePicture.ts';
import { runImageJob } from './runImageJob.ts';

export interface PhotoProcessOptions {
  readonly source: 'CAMERA' | 'GALLERY';
  /** When a camera photo was taken or handed over. */
  readonly cameraAt?: string;
  readonly caption?: PhotoCaption;
  /** Who saves: known before the work begins, so that a change of user in between can't give him another's photo. */
  readonly userId: string;
  readonly projectId: string;
  readonly objectId: string;
  readonly kind: WorkObjectKind;
  /** The object's display label. */
  readonly label: string;
  readonly scope: PhotoScope;
  readonly comment: string;
  /** The position last measured for this photo. */
  readonly gps: GpsFix | null;
  /** Whether the user wants the caption band; a gallery photo never has one. */
  readonly watermark: boolean;
  readonly policy: PhotoPolicy;
  readonly language: string;
  readonly unavailableLabel: string;
  readonly approximateLabel: string;
}

/** Makes a picked image ready for the queue. Stores nothing; fails with a code as message. */
export async function processPhoto(file: Blob, options: PhotoProcessOptions): Promise<PreparedPhoto> {
  const { source, scope, kind, objectId } = options;
  const createdAt = new Date().toISOString();
  const request =
    source === 'CAMERA'
      ? describeCameraPicture(file, options, createdAt)
      : { source, file, policy: options.policy };
  const { data, thumb, ...picture } = await runImageJob('preparePicture', request);
  const wire = parseOperationWire({
    schemaVersion: 1,
    operationId: crypto.randomUUID(),
    userId: options.userId,
    projectId: options.projectId,
    objectId,
    objectType: kind,
    operationType: 'PHOTO_UPLOAD',
    baseVersion: 0,
    createdAt,
    dependsOn: [],
    payload: {
      ...picture,
      taskId: scope.type === 'SPLICE' ? scope.assignmentId : objectId,
      scope,
      comment: options.comment,
      timeSource: source,
      watermarkVersion: 'lines' in request && request.lines.length > 0 ? 1 : 0,
    },
  });
  return { wire, attachment: { data, thumb } };
}

function describeCameraPicture(file: Blob, options: PhotoProcessOptions, createdAt: string): CameraPicture {
  const capturedAt = options.cameraAt ?? createdAt;
  const gps = filterFreshGpsFix(options.gps, Date.parse(capturedAt));
  const lines = options.watermark
    ? captionLines({ ...options, caption: options.caption ?? DEFAULT_PHOTO_CAPTION, capturedAt, gps })
    : [];
  return { source: 'CAMERA', file, policy: options.policy, capturedAt, gps, lines };
}
