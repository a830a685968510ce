import { ApiError } from '../../core/api/ApiError.ts';

/** The error code that is shown for a failed action or write. */
export function fieldErrorCode(failure: unknown): string {
  if (failure instanceof ApiError) return failure.code;
  if (failure instanceof DOMException) {
    return failure.name === 'QuotaExceededError' ? 'OFFLINE_QUOTA' : 'OFFLINE_WRITE_FAILED';
  }
  return failure instanceof Error && failure.message !== '' ? failure.message : 'OFFLINE_WRITE_FAILED';
}
