import { ApiError } from '../../core/api/ApiError.ts';

/** Whether the same write may succeed the next time: the server was away, or in trouble. */
export function canRepeat(error: unknown): boolean {
  return error instanceof ApiError && (error.status === 0 || error.status >= 500);
}
