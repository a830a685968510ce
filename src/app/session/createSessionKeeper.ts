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

/** The steps that begin, confirm and end a user's session in this window. Failures carry a code to show. */
export interface SessionKeeper {
  /** Asks the server who is signed in, and brings device and caches in step with the answer. */
  readonly check: () => Promise<AuthSession>;
  /** How long to wait before the next check. */
  readonly getPauseMs: () => number;
  /** Another window has signed somebody in or out: what was being asked says nothing any more. */
  readonly checkAnew: () => Promise<void>;
  /**
   * Lets this window write in the user's name. Called once his screens have taken the place of the former one's, whose
   * forms must not send anything under another name.
   */
  readonly handOver: (csrfToken: string) => void;
  readonly begin: (session: AuthSession) => Promise<void>;
  /** Forgets the user here, without a word to the server. */
  readonly end: () => void;
  /** Signs the user out of this device and of the server, then here. False when somebody else has signed in meanwhile. */
  readonly signOut: (userId: string | undefined) => Promise<boolean>;
}

export function createSessionKeeper({ cache, server, offlineLayer, workCache }: Dependencies): SessionKeeper {
  // Raised whenever a session begins or ends, so that an answer to an earlier question changes nothing any more.
  let sessionNumber = 0;
  let beginning: Promise<unknown> | undefined;
  let silences = 0;

  async function check(): Promise<AuthSession> {
    try {
      const session = await confirm();
      silences = 0;
      return session;
    } catch (failure) {
      silences = isTransientError(failure) ? silences + 1 : 0;
      throw failure;
    }
  }

  async function confirm(): Promise<AuthSession> {
    // The first question leaves at once, while the rest of the page is still being made.
    if (beginning) await beginning;
    const asked = sessionNumber;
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
    // A language picked while the question was under way is newer than the answer.
    if (countOwnLanguageChoices() === ownLanguageChoices) applyLanguageMode(user.languageMode);
    return session;
  }

  /** The next check tries again; a full disk must not keep anybody from working online. */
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
    // While the server was slow to answer, somebody else may have signed in.
    if (beginning !== lastSignIn) return false;
    end();
    return true;
  }

  /** Where it fails, the device's own mark ends the session at the next check. */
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

  /** Everything but the session itself belongs to the user who asked for it. */
  function forgetAnswers(): void {
    const isForeign = {
      predicate: ({ queryKey }: { queryKey: readonly unknown[] }) => queryKey[0] !== 'auth',
    };
    void cache.cancelQueries(isForeign);
    cache.removeQueries(isForeign);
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

/** Failures of the device's storage carry their code as their message; the error line reads an `ApiError`. */
function throwWithCode(failure: unknown): never {
  throw failure instanceof ApiError ? failure : new ApiError(0, syncErrorCode(failure));
}
