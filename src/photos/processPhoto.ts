import { parseOperationWire } from '../core/contracts/operations.ts';
import {
  DEFAULT_PHOTO_CAPTION,
  type PhotoCaption,
  type PhotoPolicy,
  type PhotoScope,
} from '../core/contracts/photos.ts';
import type { PreparedPhoto } from '../offline/offlineTypes.ts';
import { type CameraShot, describeCapture } from './describeCapture.ts';
import type { PhotoSource, PhotoTarget } from './photoRequest.ts';
import { runImageJob } from './runImageJob.ts';

export interface PhotoProcessOptions extends PhotoTarget, Omit<CameraShot, 'caption' | 'capturedAt'> {
  readonly source: PhotoSource;
  /** When the camera returned the picture. Absent for photos from the gallery. */
  readonly cameraAt?: string;
  readonly caption?: PhotoCaption;
  /**
   * The user who saves the photo. Read before the processing starts, so that a change of user in between can't
   * assign the photo to somebody else.
   */
  readonly userId: string;
  readonly scope: PhotoScope;
  readonly comment: string;
  readonly policy: PhotoPolicy;
}

/** Prepares a picked image for the queue, without storing it. The message of an error is an error code. */
export async function processPhoto(file: Blob, options: PhotoProcessOptions): Promise<PreparedPhoto> {
  const { source, policy, scope, objectId, caption = DEFAULT_PHOTO_CAPTION } = options;
  const createdAt = new Date().toISOString();
  const capture =
    source === 'CAMERA' &&
    describeCapture({ ...options, caption, capturedAt: options.cameraAt ?? createdAt });
  const { data, thumb, ...picture } = await runImageJob(
    'preparePicture',
    capture ? { source: 'CAMERA', file, policy, ...capture } : { source: 'GALLERY', file, policy },
  );
  const wire = parseOperationWire({
    schemaVersion: 1,
    operationId: crypto.randomUUID(),
    userId: options.userId,
    projectId: options.projectId,
    objectId,
    objectType: options.kind,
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
      watermarkVersion: capture && capture.lines.length > 0 ? 1 : 0,
    },
  });
  return { wire, attachment: { data, thumb } };
}
