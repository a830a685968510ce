import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import type { ApiRequest } from '../../core/api/createServerClient.ts';
import { readAuthSession } from '../../core/api/readAuthSession.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import type { AuthSession, User } from '../../core/contracts/accounts.ts';
import { offlineError } from '../offlineError.ts';
import type { OfflineClock, OfflineWindow, SyncOperations, VaultSession } from '../offlineTypes.ts';
import { isSessionFault } from '../sync/classifyAnswer.ts';
import type { SyncStateStore } from '../sync/createSyncState.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';

export interface ServerSession extends Pick<SyncOperations, 'verifyServerSession'> {
  /** Like `apiFetch`, but aborts the request once no part of the answer has arrived for `timeoutMs`. */
  readonly fetchWithTimeout: (path: ApiPath, init?: ApiRequest, timeoutMs?: number) => Promise<unknown>;
  /** Asks the server which user this browser's session belongs to. */
  readonly askForUser: () => Promise<AuthSession>;
  /**
   * Checks that the server session belongs to the open vault's user, before any of that user's data is sent. Also
   * renews the user's offline identity.
   */
  readonly verify: (session: VaultSession) => Promise<AuthSession>;
  /**
   * Whether a 403 or 404 means that this user has lost access to a project, and doesn't come from a gateway. Only
   * for requests about the project itself: a 404 for a missing object would count, too. Throws if the session now
   * belongs to another user.
   */
  readonly confirmsLostAccess: (session: VaultSession, failure: unknown) => Promise<boolean>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly vault: Vault;
  readonly state: SyncStateStore;
  readonly server: OfflineWindow['server'];
  readonly clock: OfflineClock;
}

export function createServerSession({ access, vault, state, server, clock }: Dependencies): ServerSession {
  async function fetchAnswer(
    path: ApiPath,
    init: ApiRequest = {},
    timeoutMs = REQUEST_TIMEOUT_MS,
  ): Promise<unknown> {
    const abortion = new AbortController();
    let stopTimer = () => {};
    const restartTimer = () => {
      stopTimer();
      stopTimer = clock.startTimer(timeoutMs, () => abortion.abort());
    };
    restartTimer();
    try {
      return await server.apiFetch(path, { ...init, signal: abortion.signal, onPart: restartTimer });
    } finally {
      stopTimer();
    }
  }

  const fetchWithTimeout: typeof fetchAnswer = (...request) =>
    fetchAnswer(...request).catch((error) => {
      // A body that isn't JSON comes from a gateway or captive portal, not from the server.
      throw error instanceof ApiError ? error : offlineError('OFFLINE_RESPONSE_INVALID', error);
    });
  const askForUser = () => readAuthSession(fetchAnswer(apiPath`/auth/me`));

  async function verify(session: VaultSession): Promise<AuthSession> {
    // If another user has signed in meanwhile, neither the answer nor an error concerns this session.
    const answer = await askForUser().finally(() => access.assertVaultKey(session));
    assertUser(session, answer.user);
    server.setCsrfToken(answer.csrfToken);
    await vault.writeIdentityLease(answer.user);
    access.assertVaultKey(session);
    state.confirmServer();
    return answer;
  }

  return {
    fetchWithTimeout,
    askForUser,
    verify,
    verifyServerSession: () => verify(access.requireVault()),
    confirmsLostAccess: async (session, failure) => {
      const isRefusal = failure instanceof ApiError && [403, 404].includes(failure.status);
      if (!isRefusal || !failure.hasOwnCode || isSessionFault(failure)) return false;
      await verify(session);
      return true;
    },
  };
}

function assertUser(session: VaultSession, user: User): void {
  if (user.id !== session.userId) throw new ApiError(403, 'OFFLINE_ACCOUNT_MISMATCH');
  if (user.mustChangePassword) throw new ApiError(403, 'PASSWORD_CHANGE_REQUIRED');
}
