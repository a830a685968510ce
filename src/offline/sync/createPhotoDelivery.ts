import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { isOfflineError, syncErrorCode } from '../offlineError.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { encodeBase64Url } from '../vault/base64.ts';
import type { PhotoStorage } from '../vault/createPhotoStorage.ts';
import { classifyAnswer, classifyBatchFailure, classifyPhotoFailure } from './classifyAnswer.ts';
import type { DeliveryRecorder } from './createDeliveryRecorder.ts';
import type { RunProjects } from './createRunProjects.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { RunProgress } from './runProgress.ts';

const PHOTO_TIMEOUT_MS = 120_000;

interface Dependencies {
  readonly requests: RunRequests;
  readonly projects: RunProjects;
  readonly photos: PhotoStorage;
  readonly recorder: DeliveryRecorder;
}

/** Uploads one photo, or sends the removal of one. */
export function createPhotoDelivery({ requests, projects, photos, recorder }: Dependencies) {
  async function deliverPhoto(run: RunProgress, photo: QueuedOperation): Promise<void> {
    const { wire } = photo;
    let image: Uint8Array<ArrayBuffer> | undefined;
    try {
      if (wire.operationType === 'PHOTO_UPLOAD') {
        image = await photos.readPhotoBytes(run.session, wire.operationId);
      }
    } catch (error) {
      const isLost = isOfflineError(error, 'PHOTO_LOCAL_MISSING') || isOfflineError(error, 'OFFLINE_CORRUPT');
      if (!isLost) throw error;
      await recorder.refuse(run, photo, syncErrorCode(error));
      return;
    }
    if (!(await recorder.markAsSent(run, [photo]))) return;

    let answer: unknown;
    try {
      answer = await (image ? upload(run, photo, image) : remove(run, photo));
    } catch (failure) {
      const isRefusal = failure instanceof ApiError && classifyBatchFailure(failure) !== 'END_RUN';
      // The refusal may concern the whole project instead of the photo. The photo then stays in the queue, since
      // the project may become available again.
      if (isRefusal && [403, 404].includes(failure.status)) await projects.check(run, wire.projectId);
      if (!run.reachable.has(wire.projectId)) return;
      if (isRefusal && failure.status !== 0 && failure.status !== 429) {
        await recorder.takeAnswers(run, [
          { operation: photo, outcome: classifyPhotoFailure(photo, failure) },
        ]);
      } else {
        await recorder.takeFailure(run, [photo], failure);
      }
      return;
    }
    const outcome = classifyAnswer(photo, { status: 200, result: answer });
    await recorder.takeAnswers(run, [{ operation: photo, outcome }]);
  }

  function upload(run: RunProgress, { wire }: QueuedOperation, body: Uint8Array<ArrayBuffer>) {
    const mime = wire.operationType === 'PHOTO_UPLOAD' ? wire.payload.mime : '';
    const description = encodeBase64Url(new TextEncoder().encode(JSON.stringify(wire)));
    const headers = { 'Content-Type': mime, 'X-Photo-Operation': description };
    const path = apiPath`/projects/${wire.projectId}/work-photos/upload`;
    const terms = { timeoutMs: PHOTO_TIMEOUT_MS, isJustMarked: true };
    // A Blob, which the browser can send without blocking the main thread.
    return requests.ask(run, path, { method: 'POST', headers, body: new Blob([body]) }, terms);
  }

  function remove(run: RunProgress, { wire }: QueuedOperation) {
    const photoId = wire.operationType === 'PHOTO_DELETE' ? wire.payload.photoId : '';
    const path = apiPath`/projects/${wire.projectId}/work-photos/${photoId}/remove`;
    return requests.ask(run, path, { method: 'POST', body: JSON.stringify(wire) }, { isJustMarked: true });
  }

  return deliverPhoto;
}
