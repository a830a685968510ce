import { AuthSession } from '../contracts/accounts.ts';
import { readAnswer } from '../contracts/readAnswer.ts';
import { ApiError } from './ApiError.ts';

/**
 * Reads the answer of "/auth/me". Whatever isn't the server's own word counts as no answer: silence, a hotspot's page
 * with status 200, a gateway's refusal.
 */
export async function readAuthSession(answer: Promise<unknown>): Promise<AuthSession> {
  try {
    return readAnswer(AuthSession, await answer);
  } catch (failure) {
    throw isServersWord(failure) ? failure : new ApiError(0, 'NETWORK_ERROR', undefined, false);
  }
}

function isServersWord(failure: unknown): boolean {
  return (
    failure instanceof ApiError && (failure.hasOwnCode || failure.status === 401 || failure.status === 429)
  );
}
