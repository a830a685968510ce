import { ApiError } from './ApiError.ts';

/**
 * Replaces the error of online writes to a project in the trash, which are stored nowhere: the usual text promises
 * that the work on the device is kept.
 */
export function toNotSavedError(error: unknown): unknown {
  const isInTrash = error instanceof Error && error.message === 'PROJECT_DELETED';
  return isInTrash ? new ApiError(410, 'NOT_SAVED_IN_TRASH') : error;
}
