import { apiPath } from '../../core/api/apiPath.ts';
import { sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { AuthSession, type LoginInput } from '../../core/contracts/accounts.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';

/** Signs in. The write is repeatable, since after a lost answer the next attempt simply signs in again. */
export async function sendLogin(input: LoginInput): Promise<AuthSession> {
  const login = serverWrite<LoginInput>('POST', apiPath`/auth/login`, input, 'repeatable');
  return readAnswer(AuthSession, await sendWrite(login));
}
