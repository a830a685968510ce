import { expect, test } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { offlineError } from '../offlineError.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { testId, testOperation } from '../testing/workFixtures.ts';
import {
  classifyAnswer,
  classifyBatchFailure,
  classifyPhotoFailure,
  type DeliveryOutcome,
} from './classifyAnswer.ts';

const applied = { applied: true, appliedAt: '2026-03-01T10:00:00.000Z' };
const COMMENT = {
  operationType: 'COMMENT',
  objectType: 'Kvz',
  objectId: testId('kvz'),
  payload: { text: 'Rain' },
} as const;

test.each<[answer: { status: number; code?: string; result?: unknown }, outcome: DeliveryOutcome]>([
  [
    { status: 200, result: applied },
    { type: 'CONFIRMED', result: applied },
  ],
  [
    { status: 200, result: { applied: false }, code: 'TOO_LATE' },
    { type: 'REFUSED', code: 'TOO_LATE' },
  ],
  [
    { status: 200, result: {} },
    { type: 'RETRY', code: 'OFFLINE_RESPONSE_INVALID' },
  ],
  [{ status: 200 }, { type: 'RETRY', code: 'OFFLINE_RESPONSE_INVALID' }],
  [
    { status: 409, code: 'OFFLINE_DEPENDENCY_PENDING' },
    { type: 'WAIT_FOR_DEPENDENCY', code: 'OFFLINE_DEPENDENCY_PENDING' },
  ],
  [
    { status: 409, code: 'STALE_WRITE' },
    { type: 'CONFLICT', code: 'STALE_WRITE' },
  ],
  [{ status: 410, code: 'PROJECT_DELETED' }, { type: 'PROJECT_DELETED' }],
  [{ status: 401 }, { type: 'SIGNED_OUT' }],
  [{ status: 429 }, { type: 'PAUSE', code: 'RATE_LIMITED' }],
  [{ status: 503 }, { type: 'RETRY', code: 'SERVER_ERROR' }],
  [{ status: 422 }, { type: 'REFUSED', code: 'INVALID_REQUEST' }],
])('the answer %o leads to the outcome %o', (answer, outcome) => {
  expect(classifyAnswer(testOperation(1, COMMENT), answer)).toEqual(outcome);
});

test.each([
  [undefined, 'CONFIRMED'],
  [null, 'CONFIRMED'],
  ['DRIVE_CONFIRMED', 'CONFIRMED'],
  ['LATER', 'RETRY'],
  [false, 'RETRY'],
  [{ state: 'PENDING' }, 'RETRY'],
])('a photo with the delivery status %o is classified as %s', (deliveryStatus, type) => {
  const { wire } = testOperation(1, COMMENT);
  const result = { ...applied, photoId: wire.operationId, deliveryStatus };
  const photo = { wire: { ...wire, operationType: 'PHOTO_UPLOAD' } } as Pick<QueuedOperation, 'wire'>;
  expect(classifyAnswer(photo, { status: 200, result }).type).toBe(type);
});

test.each<[refusal: ApiError, type: DeliveryOutcome['type'], code: string]>([
  [new ApiError(403, 'FORBIDDEN'), 'REFUSED', 'FORBIDDEN'],
  [new ApiError(404, 'SERVER_ERROR', undefined, false), 'RETRY', 'OFFLINE_RESPONSE_INVALID'],
  [new ApiError(409, 'PHOTO_WORK_CHANGED'), 'CONFLICT', 'PHOTO_WORK_CHANGED'],
  [new ApiError(413, 'UPLOAD_TOO_LARGE', undefined, false), 'RETRY', 'UPLOAD_TOO_LARGE'],
  [new ApiError(502, 'SERVER_ERROR', undefined, false), 'RETRY', 'SERVER_ERROR'],
])('a photo request that fails with %s is classified as %s with the code %s', (refusal, type, code) => {
  expect(classifyPhotoFailure(testOperation(1, COMMENT), refusal)).toEqual({ type, code });
});

test.each<[failure: unknown, kind: string]>([
  [new ApiError(0, 'NETWORK_ERROR'), 'NO_ANSWER'],
  [new ApiError(401, 'UNAUTHORIZED'), 'END_RUN'],
  [new ApiError(403, 'CSRF_INVALID'), 'END_RUN'],
  [new ApiError(403, 'OFFLINE_ACCOUNT_MISMATCH'), 'END_RUN'],
  [new ApiError(403, 'FORBIDDEN'), 'LEAVE_PROJECT_OUT'],
  [new ApiError(410, 'PROJECT_DELETED'), 'PROJECT_DELETED'],
  [new ApiError(429, 'RATE_LIMITED'), 'PAUSE'],
  [new ApiError(400, 'VALIDATION_ERROR'), 'SEND_ONE_BY_ONE'],
  [new ApiError(500, 'SERVER_ERROR'), 'SEND_ONE_BY_ONE'],
  [new ApiError(503, 'SERVER_ERROR'), 'LEAVE_PROJECT_OUT'],
  [offlineError('OFFLINE_RESPONSE_INVALID'), 'LEAVE_PROJECT_OUT'],
  [offlineError('OFFLINE_LOCKED'), 'END_RUN'],
])('a batch that fails with %s is classified as %s', (failure, kind) => {
  expect(classifyBatchFailure(failure)).toBe(kind);
});
