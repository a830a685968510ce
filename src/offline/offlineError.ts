import { ApiError } from '../core/api/ApiError.ts';

/**
 * Errors detected by the device itself. The code is the error's message, and selects the text that screens show.
 */
export type OfflineErrorCode =
  | 'BROWSER_QUOTA_LOW'
  | 'OFFLINE_ACCESS_REVOKED'
  | 'OFFLINE_ACCOUNT_MISMATCH'
  | 'OFFLINE_CORRUPT'
  | 'OFFLINE_DEVICE_KEY_UNSUPPORTED'
  | 'OFFLINE_LEASE_EXPIRED'
  | 'OFFLINE_LEGACY_INVALID'
  | 'OFFLINE_LOCAL_CONFLICT'
  | 'OFFLINE_LOCKED'
  | 'OFFLINE_LOGIN_REQUIRED'
  | 'OFFLINE_MIGRATION_REQUIRED'
  | 'OFFLINE_OPERATION_MISMATCH'
  | 'OFFLINE_PACKAGE_INVALID'
  | 'OFFLINE_QUEUE_FULL'
  | 'OFFLINE_QUOTA'
  | 'OFFLINE_RESPONSE_INVALID'
  | 'OFFLINE_SCHEMA_BLOCKED'
  | 'OFFLINE_SECURE_CONTEXT'
  | 'OFFLINE_STORAGE_LOST'
  | 'OFFLINE_SYNC_BUSY'
  | 'OFFLINE_UNLOCK_FAILED'
  | 'OFFLINE_VAULT_UNSUPPORTED'
  | 'OFFLINE_WRITE_FAILED'
  | 'PASSWORD_CHANGE_REQUIRED'
  | 'PHOTO_CANCEL_RECONCILE'
  | 'PHOTO_DELIVERY_UNCONFIRMED'
  | 'PHOTO_LOCAL_MISSING'
  | 'PHOTO_METADATA_INVALID'
  | 'PROJECT_DELETED';

export function offlineError(code: OfflineErrorCode, cause?: unknown): Error {
  return new Error(code, cause === undefined ? undefined : { cause });
}

export function isOfflineError(failure: unknown, code: OfflineErrorCode): boolean {
  return failure instanceof Error && !(failure instanceof ApiError) && failure.message === code;
}

/** Whether `add` failed because the key already exists in the database. */
export function isDuplicateKey(failure: unknown): boolean {
  return failure instanceof DOMException && failure.name === 'ConstraintError';
}

/** Whether the browser has lost a record: it stores large ones in separate files, which a crash can destroy. */
export function isLostByBrowser(failure: unknown): boolean {
  return failure instanceof DOMException && ['NotReadableError', 'DataError'].includes(failure.name);
}

/** The code under which a failure is stored and shown. */
export function syncErrorCode(failure: unknown): string {
  if (failure instanceof ApiError) return failure.code;
  return failure instanceof Error && failure.message !== '' ? failure.message : 'OFFLINE_SYNC_FAILED';
}
