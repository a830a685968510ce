import type { QueryClient } from '@tanstack/react-query';
import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { settleWrite } from '../../core/api/settleWrite.ts';
import { type LanguageMode, type PreferencesInput, User } from '../../core/contracts/accounts.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { createMutex } from '../../offline/createMutex.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { applyLanguageMode } from '../../translations/languageMode.ts';

type Vault = Pick<OfflineLayer, 'getVaultUserId' | 'readVaultRecord' | 'putRecord'>;

const PreferencesAnswer = lazySchema(() => z.object({ user: User }));

// Serialized, so that a delayed choice can't overwrite a later one.
const runExclusive = createMutex();

/**
 * Saves the language on the server, and on the device for starts without a network. Returns the updated user;
 * undefined if the answer doesn't contain it.
 */
export function saveLanguageMode(
  cache: QueryClient,
  vault: Vault,
  userId: string,
  languageMode: LanguageMode,
): Promise<User | undefined> {
  return runExclusive(async () => {
    const user = await sendLanguageMode(languageMode, (write) => settleWrite(cache, write));
    if (vault.getVaultUserId() === userId) {
      // If this fails, the device still has the previous language until the next change. The server has the new
      // one.
      await vault.putRecord('preferences', 'navigation', { languageMode }).catch(() => undefined);
    }
    return user;
  });
}

/**
 * Saves a language on the device that was chosen while the server was unreachable, and marks it as not yet sent.
 */
export function keepLanguageMode(vault: Vault, languageMode: LanguageMode): Promise<void> {
  return runExclusive(() => vault.putRecord('preferences', 'navigation', { languageMode, isUnsent: true }));
}

/**
 * Sends a language that was chosen while the server was unreachable. If the server refuses it, it isn't sent again.
 * Returns the updated user; undefined if the server hasn't accepted a language.
 */
export function deliverLanguageMode(vault: Vault, userId: string): Promise<User | undefined> {
  return runExclusive(async () => {
    if (vault.getVaultUserId() !== userId) return undefined;
    const { languageMode, isUnsent } = (await vault.readVaultRecord('preferences', 'navigation')) ?? {};
    if (!languageMode || !isUnsent) return undefined;
    // The session check has just restored the older language from the server.
    applyLanguageMode(languageMode, true);
    let user: User | undefined;
    try {
      user = await sendLanguageMode(languageMode);
    } catch (error) {
      // Only a refusal by the server is final. After any other error, such as the page of a hotspot, the language
      // stays marked as not yet sent.
      if (isTransientError(error) || !(error instanceof ApiError)) return undefined;
    }
    if (vault.getVaultUserId() === userId) {
      await vault.putRecord('preferences', 'navigation', { languageMode });
    }
    return user;
  });
}

async function sendLanguageMode(
  languageMode: LanguageMode,
  send: (write: ServerWrite) => Promise<unknown> = sendWrite,
): Promise<User | undefined> {
  const path = apiPath`/me/preferences`;
  const answer = await send(serverWrite<PreferencesInput>('PATCH', path, { languageMode }, 'repeatable'));
  return tryAnswer(PreferencesAnswer, answer).data?.user;
}
