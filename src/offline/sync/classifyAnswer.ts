import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { looseOptional } from '../../core/contracts/answerFields.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { isOfflineError } from '../offlineError.ts';
import type { QueuedOperation, ServerResult } from '../offlineTypes.ts';
import { isPhotoDeliveryConfirmed } from './photoDelivery.ts';

// Only `status` and `applied` decide whether an operation was applied, so any other malformed member counts as
// absent. `deliveryStatus` is kept as received: the device only deletes an image if it knows the value.
const AppliedResult = lazySchema(() =>
  z.looseObject({
    applied: z.boolean(),
    appliedAt: looseOptional(z.string()),
    resolution: looseOptional(z.string()),
    photoId: looseOptional(z.string()),
  }),
);

/** The server's result for one operation. */
export const OperationResult = lazySchema(() =>
  z.object({
    operationId: z.string(),
    status: z.int(),
    code: looseOptional(z.string()),
    result: z.unknown().optional(),
  }),
);
export type OperationResult = z.infer<typeof OperationResult>;

export type DeliveryOutcome =
  | { readonly type: 'CONFIRMED'; readonly result: ServerResult }
  | { readonly type: 'RETRY'; readonly code: string }
  /** A rate limit, which applies to all requests. */
  | { readonly type: 'PAUSE'; readonly code: string }
  | { readonly type: 'WAIT_FOR_DEPENDENCY'; readonly code: string }
  | { readonly type: 'CONFLICT'; readonly code: string }
  | { readonly type: 'REFUSED'; readonly code: string }
  | { readonly type: 'PROJECT_DELETED' }
  | { readonly type: 'SIGNED_OUT' };

/** Determines what an answer means for an operation. Rate limits and server errors lead to a retry. */
export function classifyAnswer(
  { wire }: Pick<QueuedOperation, 'wire'>,
  { status, code, result }: Pick<OperationResult, 'status' | 'code' | 'result'>,
): DeliveryOutcome {
  if (status === 200) return classifyResult(wire, code, result);
  if (status === 410 && code === 'PROJECT_DELETED') return { type: 'PROJECT_DELETED' };
  if (status === 409 && code === 'OFFLINE_DEPENDENCY_PENDING') return { type: 'WAIT_FOR_DEPENDENCY', code };
  if (status === 409) return { type: 'CONFLICT', code: code ?? 'INVALID_REQUEST' };
  if (status === 401) return { type: 'SIGNED_OUT' };
  if (status === 429) return { type: 'PAUSE', code: code ?? 'RATE_LIMITED' };
  if (status >= 500) return { type: 'RETRY', code: code ?? 'SERVER_ERROR' };
  return { type: 'REFUSED', code: code ?? 'INVALID_REQUEST' };
}

/**
 * Like `classifyAnswer`, for a photo upload or removal: the server refuses those with the HTTP status of the
 * request.
 */
export function classifyPhotoFailure(
  operation: Pick<QueuedOperation, 'wire'>,
  { status, code, hasOwnCode }: ApiError,
): DeliveryOutcome {
  // A refusal without a code comes from a gateway, which may accept the photo later, for example once its size
  // limit is raised.
  const isOwnRefusal = hasOwnCode || status >= 500;
  if (!isOwnRefusal) return { type: 'RETRY', code: status === 413 ? code : 'OFFLINE_RESPONSE_INVALID' };
  return classifyAnswer(operation, { status, code, result: undefined });
}

function classifyResult(
  { operationId, operationType }: QueuedOperation['wire'],
  code: string | undefined,
  answer: unknown,
): DeliveryOutcome {
  const parsed = tryAnswer(AppliedResult, answer);
  if (!parsed.success) return { type: 'RETRY', code: 'OFFLINE_RESPONSE_INVALID' };
  const result: ServerResult = parsed.data;
  if (!result.applied) return { type: 'REFUSED', code: code ?? 'INVALID_REQUEST' };
  const isKept = operationType !== 'PHOTO_UPLOAD' || isPhotoDeliveryConfirmed(result, operationId);
  return isKept ? { type: 'CONFIRMED', result } : { type: 'RETRY', code: 'PHOTO_DRIVE_PENDING' };
}

export type BatchFailure =
  /** End the run. Its operations stay marked as in flight, so the next run resends them. */
  | 'END_RUN'
  | 'PAUSE'
  | 'NO_ANSWER'
  | 'PROJECT_DELETED'
  /** A single operation may have caused the failure. */
  | 'SEND_ONE_BY_ONE'
  /** Skip the project until the next run. */
  | 'LEAVE_PROJECT_OUT';

/** Decides how to proceed after the request for a whole batch has failed. */
export function classifyBatchFailure(failure: unknown): BatchFailure {
  if (!(failure instanceof ApiError)) {
    return isOfflineError(failure, 'OFFLINE_RESPONSE_INVALID') ? 'LEAVE_PROJECT_OUT' : 'END_RUN';
  }
  const { status } = failure;
  if (status === 0) return 'NO_ANSWER';
  if (isSessionFault(failure)) return 'END_RUN';
  if (status === 429) return 'PAUSE';
  if (isProjectDeleted(failure)) return 'PROJECT_DELETED';
  const isWithoutBlame = status === 403 || status === 410 || (status >= 502 && status <= 504);
  return isWithoutBlame ? 'LEAVE_PROJECT_OUT' : 'SEND_ONE_BY_ONE';
}

/** Whether the refusal concerns the session instead of the requested resource. */
export function isSessionFault({ status, code }: ApiError): boolean {
  const codes = ['CSRF_INVALID', 'OFFLINE_ACCOUNT_MISMATCH', 'PASSWORD_CHANGE_REQUIRED'];
  return status === 401 || (status === 403 && codes.includes(code));
}

export function isProjectDeleted(failure: unknown): boolean {
  return failure instanceof ApiError && failure.status === 410 && failure.code === 'PROJECT_DELETED';
}
