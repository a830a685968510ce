import { ApiError } from './ApiError.ts';

/** Whether it is unknown what the server did: there was no answer, or only one from a gateway or hotspot. */
export function isAnswerLost(error: unknown): boolean {
  if (error instanceof SyntaxError) return true;
  return error instanceof ApiError && !error.hasOwnCode && (error.status === 0 || error.status >= 500);
}
