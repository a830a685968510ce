import { ApiError } from './ApiError.ts';

/** Whether nobody knows what the server did: the word of a gateway or a hotspot says nothing of that either. */
export function isAnswerLost(error: unknown): boolean {
  if (error instanceof SyntaxError) return true;
  return error instanceof ApiError && !error.hasOwnCode && (error.status === 0 || error.status >= 500);
}
