import { ApiError } from './ApiError.ts';

/** Whether a request failed for a temporary reason: no answer, too many requests, or a server error. */
export function isTransientError(error: unknown): boolean {
  return error instanceof ApiError && (error.status === 0 || error.status === 429 || error.status >= 500);
}
