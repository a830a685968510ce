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
  /** When a camera photo was taken or handed over. */
  readonly cameraAt?: string;
  readonly caption?: PhotoCaption;
  /** Who saves. Taken before the work begins: a change of user in between must not give anybody another's photo. */
  readonly userId: string;
  readonly scope: PhotoScope;
  readonly comment: string;
  readonly policy: PhotoPolicy;
}

/** Makes a picked image ready for the queue. Stores nothing; fails with a code as message. */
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
