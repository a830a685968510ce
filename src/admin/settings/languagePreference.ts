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

// One after another: a choice sent late must not overtake the next one.
const runExclusive = createMutex();

/** Saves a language on the server, and on the device for starts without a network. Gives the user if the server does. */
export function saveLanguageMode(
  cache: QueryClient,
  vault: Vault,
  userId: string,
  languageMode: LanguageMode,
): Promise<User | undefined> {
  return runExclusive(async () => {
    const user = await sendLanguageMode(languageMode, (write) => settleWrite(cache, write));
    if (vault.getVaultUserId() === userId) {
      // The server has it; the device learns it with the next change.
      await vault.putRecord('preferences', 'navigation', { languageMode }).catch(() => undefined);
    }
    return user;
  });
}

/** Keeps a language that was picked without the server, and notes that the server doesn't know it yet. */
export function keepLanguageMode(vault: Vault, languageMode: LanguageMode): Promise<void> {
  return runExclusive(() => vault.putRecord('preferences', 'navigation', { languageMode, isUnsent: true }));
}

/**
 * Sends a language that was picked without the server, once: whatever the server itself says to it is final. Gives the
 * user as the server then knows him; none when there was nothing to send or the server is away again.
 */
export function deliverLanguageMode(vault: Vault, userId: string): Promise<User | undefined> {
  return runExclusive(async () => {
    if (vault.getVaultUserId() !== userId) return undefined;
    const { languageMode, isUnsent } = (await vault.readVaultRecord('preferences', 'navigation')) ?? {};
    if (!languageMode || !isUnsent) return undefined;
    // The sign-in check has just put the server's older language back.
    applyLanguageMode(languageMode, true);
    let user: User | undefined;
    try {
      user = await sendLanguageMode(languageMode);
    } catch (error) {
      // Anything but a refusal is a hotspot's page: the server hasn't heard of it yet.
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
