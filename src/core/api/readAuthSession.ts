import { AuthSession } from '../contracts/accounts.ts';
import { tryAnswer } from '../contracts/readAnswer.ts';
import { ApiError } from './ApiError.ts';

/**
 * Validates the answer of "/auth/me". Anything that doesn't come from the server itself, such as a hotspot's page
 * with status 200 or a gateway's refusal, is thrown as a missing answer (NETWORK_ERROR).
 */
export async function readAuthSession(answer: Promise<unknown>): Promise<AuthSession> {
  const noAnswer = new ApiError(0, 'NETWORK_ERROR', undefined, false);
  const content = await answer.catch((failure) => {
    throw isFromElsewhere(failure) ? noAnswer : failure;
  });
  const session = tryAnswer(AuthSession, content);
  if (!session.success) throw noAnswer;
  return session.data;
}

function isFromElsewhere(failure: unknown): boolean {
  if (failure instanceof SyntaxError) return true; // The answer wasn't JSON.
  return (
    failure instanceof ApiError && !failure.hasOwnCode && failure.status !== 401 && failure.status !== 429
  );
}
