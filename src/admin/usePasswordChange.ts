import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { ApiError } from '../core/api/ApiError.ts';
import { fetchAuthSession } from '../core/api/fetchAuthSession.ts';
import { isAnswerLost } from '../core/api/isAnswerLost.ts';
import { readUserId } from '../core/api/readUserId.ts';
import { setCsrfToken } from '../core/api/serverClient.ts';
import type { ServerWrite } from '../core/api/serverWrite.ts';
import type { Post } from '../core/api/settleWrite.ts';
import { AuthSession, PasswordChangeInput } from '../core/contracts/accounts.ts';
import { tryAnswer } from '../core/contracts/readAnswer.ts';
import { useServerWrite } from '../editing/writing/useServerWrite.ts';

const PasswordAnswer = AuthSession.pick({ csrfToken: true });

/**
 * Changes the user's own password. After a lost answer, the change is sent again. If the server then refuses the
 * old password, the first attempt may have been stored, so the new password is checked.
 */
export function usePasswordChange() {
  const cache = useQueryClient();
  const mayBeStored = useRef(false);

  async function send(write: ServerWrite, post: Post) {
    const isRepeated = mayBeStored.current;
    if (isRepeated) await takeToken(cache);
    try {
      const answer = await post(write);
      mayBeStored.current = false;
      return answer;
    } catch (error) {
      const isOldInvalid = isRepeated && hasCode(error, 'PASSWORD_INVALID');
      const stored = isOldInvalid ? await findNewInForce(write, post) : undefined;
      mayBeStored.current = isAnswerLost(error);
      if (stored) return stored;
      throw error;
    }
  }

  return useServerWrite('password', {
    send,
    // All following requests need the new token.
    onAnswer(answer) {
      const { csrfToken } = tryAnswer(PasswordAnswer, answer).data ?? {};
      if (csrfToken) setCsrfToken(csrfToken);
    },
  });
}

/** Fetches the current token, since the lost answer may have contained a new one. */
async function takeToken(cache: QueryClient): Promise<void> {
  const { user, csrfToken } = await fetchAuthSession();
  if (user.id !== readUserId(cache)) throw new ApiError(401, 'UNAUTHORIZED');
  setCsrfToken(csrfToken);
}

/**
 * Checks whether the new password is already valid, by asking the server to replace it with itself. This changes
 * nothing.
 */
async function findNewInForce(write: ServerWrite, post: Post): Promise<unknown> {
  const { newPassword } = PasswordChangeInput.parse(write.body);
  const unchanged = { currentPassword: newPassword, newPassword, confirmPassword: newPassword };
  try {
    return await post({ ...write, body: unchanged });
  } catch (error) {
    if (hasCode(error, 'PASSWORD_UNCHANGED')) return {};
    if (hasCode(error, 'PASSWORD_INVALID')) return undefined;
    throw error;
  }
}

function hasCode(error: unknown, code: string): boolean {
  return error instanceof ApiError && error.code === code;
}
