import { ApiError } from './ApiError.ts';

/** Whether a request failed for a reason that will pass: no answer, too many requests, a fault of the server. */
export function isTransientError(error: unknown): boolean {
  return error instanceof ApiError && (error.status === 0 || error.status === 429 || error.status >= 500);
}
