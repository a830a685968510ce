import { AuthSession } from '../contracts/accounts.ts';
import { readAnswer } from '../contracts/readAnswer.ts';
import { ApiError } from './ApiError.ts';

/**
 * Validates the answer of "/auth/me". Anything that doesn't come from the server itself, such as a hotspot's page
 * with status 200 or a gateway's refusal, is thrown as a missing answer (NETWORK_ERROR).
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
