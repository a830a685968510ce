import type { QueryClient } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import type { ServerClient } from '../../core/api/createServerClient.ts';
import { fetchAuthSession } from '../../core/api/fetchAuthSession.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { sessionCheckPause } from '../../core/api/sessionCheckPause.ts';
import type { AuthSession, User } from '../../core/contracts/accounts.ts';
import { syncErrorCode } from '../../offline/offlineError.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import type { createWorkCache } from '../../offline/work/createWorkCache.ts';
import { applyLanguageMode, countOwnLanguageChoices } from '../../translations/languageMode.ts';

interface Dependencies {
  readonly cache: QueryClient;
  readonly server: Pick<ServerClient, 'apiFetch' | 'setCsrfToken'>;
  readonly offlineLayer: Pick<
    OfflineLayer,
    | 'clearDeviceLogout'
    | 'getVaultIdentity'
    | 'hasDeviceLogout'
    | 'logoutDevice'
    | 'markServerReachable'
    | 'switchDeviceSession'
    | 'tellSessionChange'
    | 'writeIdentityLease'
  >;
  readonly workCache: Pick<ReturnType<typeof createWorkCache>, 'clearWorkCache' | 'setWorkCacheUser'>;
}

/**
 * Begins, confirms and ends the user's session in this window. `begin` and `signOut` throw an `ApiError`, whose
 * code the screens can show.
 */
export interface SessionKeeper {
  /** Asks the server who is signed in, and brings the device and the caches in line with the answer. */
  readonly check: () => Promise<AuthSession>;
  /** The delay before the next check. */
  readonly getPauseMs: () => number;
  /**
   * Checks the session again after a sign-in or sign-out in another window, and discards the answer to a pending
   * check.
   */
  readonly checkAnew: () => Promise<void>;
  /**
   * Lets this window send writes for the user. Must only be called once the user's screens have replaced those of
   * the previous user, whose forms would otherwise send input under the new user's name.
   */
  readonly handOver: (csrfToken: string) => void;
  readonly begin: (session: AuthSession) => Promise<void>;
  /** Ends the session in this window without a request to the server. */
  readonly end: () => void;
  /**
   * Signs the user out on the device and on the server, then ends the session in this window. Returns false if
   * there has been a new sign-in in the meantime.
   */
  readonly signOut: (userId: string | undefined) => Promise<boolean>;
}

const allButSession = {
  predicate: ({ queryKey }: { readonly queryKey: readonly unknown[] }) => queryKey[0] !== 'auth',
};

export function createSessionKeeper({ cache, server, offlineLayer, workCache }: Dependencies): SessionKeeper {
  // Incremented whenever the signed-in user may have changed, so that answers to earlier checks are discarded.
  let sessionNumber = 0;
  let beginning: Promise<unknown> | undefined;
  let silences = 0;
  let checkedAt = 0;

  async function check(): Promise<AuthSession> {
    // If the device's clock was set back, cached data would count as fresh until the clock has caught up again.
    if (Date.now() < checkedAt) void cache.invalidateQueries(allButSession);
    checkedAt = Date.now();
    const asked = sessionNumber;
    try {
      const session = await confirm(asked);
      silences = 0;
      return session;
    } catch (failure) {
      silences = isTransientError(failure) ? silences + 1 : 0;
      // Otherwise, the refused user would count as signed in again after a later check without an answer. The refusal
      // may be late, and must not sign out a user who has signed in since.
      if (isRefused(failure) && asked === sessionNumber) cache.setQueryData(queryKeys.session(), null);
      throw failure;
    }
  }

  async function confirm(asked: number): Promise<AuthSession> {
    // An `await` without a pending sign-in would delay the request, but `startSession` relies on it being sent
    // synchronously.
    if (beginning) await beginning;
    const ownLanguageChoices = countOwnLanguageChoices();
    const stillAsked = async <Result>(step: Promise<Result>): Promise<Result> => {
      const result = await step;
      if (asked !== sessionNumber) throw new Error('SESSION_CHANGED');
      return result;
    };

    const session = await stillAsked(fetchAuthSession(server));
    const { user } = session;
    if (await stillAsked(offlineLayer.hasDeviceLogout(user.id))) {
      await signOutOfServer({ 'X-CSRF-Token': session.csrfToken });
      throw new ApiError(401, 'OFFLINE_LOGIN_REQUIRED');
    }
    await stillAsked(offlineLayer.switchDeviceSession(user.id));
    offlineLayer.markServerReachable();
    await stillAsked(renewIdentityLease(user));
    if (workCache.setWorkCacheUser(user.id)) forgetAnswers();
    // A language that was chosen while the request was in flight is newer than the answer.
    if (countOwnLanguageChoices() === ownLanguageChoices) applyLanguageMode(user.languageMode);
    return session;
  }

  /** Ignores errors: the next check tries again, and a full disk must not block online work. */
  async function renewIdentityLease(user: User): Promise<void> {
    const identity = offlineLayer.getVaultIdentity();
    const isNewer = (user.offlineVerifiedAt ?? 0) >= (identity?.verifiedAt ?? 0) + 60_000;
    if (user.mustChangePassword || identity?.id !== user.id || !isNewer) return;
    await offlineLayer.writeIdentityLease(user).catch(() => undefined);
  }

  async function begin(session: AuthSession): Promise<void> {
    const { user } = session;
    sessionNumber += 1;
    const cleared = offlineLayer.clearDeviceLogout(user.id);
    beginning = cleared.catch(() => undefined);
    await cleared.catch(throwWithCode);
    workCache.clearWorkCache();
    workCache.setWorkCacheUser(user.id);
    forgetAnswers();
    applyLanguageMode(user.languageMode);
    storeSession(session);
    offlineLayer.tellSessionChange();
  }

  function end(): void {
    sessionNumber += 1;
    workCache.clearWorkCache();
    server.setCsrfToken('');
    storeSession(null);
    forgetAnswers();
    offlineLayer.tellSessionChange();
  }

  async function checkAnew(): Promise<void> {
    sessionNumber += 1;
    await cache.refetchQueries({ queryKey: queryKeys.session() });
  }

  async function signOut(userId: string | undefined): Promise<boolean> {
    const lastSignIn = beginning;
    if (userId !== undefined) {
      await offlineLayer.logoutDevice(userId).catch(throwWithCode);
      await signOutOfServer();
    }
    // There may have been a new sign-in while the request was in flight.
    if (beginning !== lastSignIn) return false;
    end();
    return true;
  }

  /** Ignores errors: the device has stored the sign-out, so the next check ends the session on the server. */
  async function signOutOfServer(headers: Readonly<Record<string, string>> = {}): Promise<void> {
    const signal = AbortSignal.timeout(REQUEST_TIMEOUT_MS);
    await server
      .apiFetch(apiPath`/auth/logout`, { method: 'POST', body: '{}', headers, signal })
      .catch(() => undefined);
  }

  function storeSession(session: AuthSession | null): void {
    void cache.cancelQueries({ queryKey: queryKeys.session() });
    cache.setQueryData(queryKeys.session(), session);
  }

  /** Removes all cached data except the session, since the data belongs to the user who requested it. */
  function forgetAnswers(): void {
    void cache.cancelQueries(allButSession);
    cache.removeQueries(allButSession);
  }

  return {
    check,
    getPauseMs: () => sessionCheckPause(silences),
    checkAnew,
    handOver: server.setCsrfToken,
    begin,
    end,
    signOut,
  };
}

function isRefused(failure: unknown): boolean {
  return failure instanceof ApiError && failure.status === 401;
}

/**
 * Storage errors carry their code as the message, but the screens expect an `ApiError`. If the browser can't open its
 * storage at all, the message is only an English text.
 */
function throwWithCode(failure: unknown): never {
  if (failure instanceof ApiError) throw failure;
  throw new ApiError(
    0,
    failure instanceof DOMException ? 'WORK_STORAGE_UNAVAILABLE' : syncErrorCode(failure),
  );
}
