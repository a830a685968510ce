import { ApiError } from './ApiError.ts';

/**
 * What a project in the trash refuses to take is kept nowhere, while the usual text promises that what waits on the device
 * is: such a failure has a text of its own.
 */
export function toNotSavedError(error: unknown): unknown {
  const isInTrash = error instanceof Error && error.message === 'PROJECT_DELETED';
  return isInTrash ? new ApiError(410, 'NOT_SAVED_IN_TRASH') : error;
}
