import { ApiError } from '../../core/api/ApiError.ts';

/** Whether the project may have been created, or may still be created, although the request for it has failed. */
export function isCreationOpen(error: unknown): boolean {
  return error instanceof ApiError && (error.status === 0 || error.code === 'NOT_CONFIRMED');
}
