import { useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { settleOnce } from '../../core/api/joinRunning.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { AuthSession, type CompanyRegistrationInput } from '../../core/contracts/accounts.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { sendLogin } from './sendLogin.ts';

/**
 * Registers a company. If the answer to an earlier attempt was lost and the login or email address is now taken,
 * that attempt may have succeeded. The administrator is then signed in with the given password.
 */
export function useRegistration() {
  const cache = useQueryClient();
  const mayBeStored = useRef(false);

  return async (input: CompanyRegistrationInput): Promise<AuthSession> => {
    const path = apiPath`/auth/register-company`;
    const write = serverWrite<CompanyRegistrationInput>('POST', path, input, 'repeatable');
    const answer = await settleOnce(cache, write, async (sent, post) => {
      try {
        return await post(sent);
      } catch (error) {
        if (mayBeStored.current && isTaken(error)) return signIn(input, error);
        mayBeStored.current ||= isAnswerLost(error);
        throw error;
      }
    });
    return readAnswer(AuthSession, answer);
  };
}

async function signIn({ login, password }: CompanyRegistrationInput, refusal: unknown): Promise<AuthSession> {
  try {
    return await sendLogin({ login, password });
  } catch (error) {
    const isForeign = error instanceof ApiError && error.code === 'INVALID_CREDENTIALS';
    throw isForeign ? refusal : error;
  }
}

function isTaken(error: unknown): boolean {
  return error instanceof ApiError && ['LOGIN_ALREADY_TAKEN', 'EMAIL_ALREADY_TAKEN'].includes(error.code);
}
