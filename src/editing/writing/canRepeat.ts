import { ApiError } from '../../core/api/ApiError.ts';

/** Whether the same write may succeed later, because the server was unreachable or has failed. */
export function canRepeat(error: unknown): boolean {
  return error instanceof ApiError && (error.status === 0 || error.status >= 500);
}
