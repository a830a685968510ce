import { ApiError } from '../../core/api/ApiError.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { sessionCheckPause } from '../../core/api/sessionCheckPause.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { listenTo } from '../../core/platform/listenTo.ts';
import { createMutex } from '../createMutex.ts';
import { offlineError } from '../offlineError.ts';
import type {
  DeviceBootstrap,
  DeviceOfflineState,
  OfflineIdentity,
  OfflineLayer,
  OfflineWindow,
  SignInView,
} from '../offlineTypes.ts';
import { startRepeating } from '../startRepeating.ts';
import type { SyncStateStore } from '../sync/createSyncState.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { DeviceAccounts } from './createDeviceAccounts.ts';
import type { ServerSession } from './createServerSession.ts';
import { CLOCK_BEHIND, isLeaseValid } from './identityLease.ts';

const PREPARATION_CHECK_MS = 60_000;

interface Dependencies {
  readonly window: OfflineWindow;
  readonly access: VaultAccess;
  readonly vault: Vault;
  readonly accounts: DeviceAccounts;
  readonly serverSession: ServerSession;
  readonly state: SyncStateStore;
  readonly layer: Pick<
    OfflineLayer,
    | 'migrateLegacyQueuesOnce'
    | 'runSync'
    | 'prepareOfflinePackages'
    | 'startSyncScheduler'
    | 'markProjectDeleted'
  >;
}

export function createDeviceBootstrap(dependencies: Dependencies): DeviceBootstrap {
  const { access, vault, accounts, serverSession, state: syncState, layer } = dependencies;
  const { events, isOnline, isVisible, clock, applyLanguageMode } = dependencies.window;
  const runExclusive = createMutex();
  const listeners = new Set<() => void>();
  let state: DeviceOfflineState = { booting: true, error: '' };
  let signIn: SignInView | undefined;
  // Number of the latest boot run. A run that a newer sign-in has superseded discards its result.
  let latestRun = 0;
  // Consecutive session checks that the server hasn't answered.
  let silences = 0;
  let stopWaiting = () => {};

  function follow(next: SignInView): void {
    const isSame =
      signIn?.serverUser?.id === next.serverUser?.id &&
      signIn?.verified === next.verified &&
      signIn?.unreachable === next.unreachable &&
      signIn?.unauthorized === next.unauthorized;
    const isFirst = signIn === undefined;
    signIn = next;
    if (isFirst || !isSame) decide(next);
  }

  function decide(view: SignInView): void {
    latestRun += 1;
    const run = latestRun;
    stopWaiting();
    if (view.unreachable) {
      syncState.markServerUnreachable(isOnline() ? 'NETWORK_ERROR' : 'OFFLINE_NO_NETWORK');
    }
    if (!view.verified && !view.unreachable) {
      // While the server is reachable, only the signed-in user can migrate a legacy vault. Otherwise, its form would
      // replace the sign-in form.
      const legacy = state.legacy === view.serverUser?.id ? state.legacy : undefined;
      show({ ...state, legacy, booting: false });
      return;
    }
    void runExclusive(async () => {
      if (run !== latestRun) return;
      const result = await boot(view).catch((failure) => describeFailure(view, failure));
      if (run !== latestRun) return;
      show({ ...result, booting: false });
      if (silences > 0) askAgainLater();
    });
  }

  function askAgainLater(): void {
    const pause = Math.max(sessionCheckPause(silences), syncState.getRateLimitUntil() - clock.now());
    stopWaiting = clock.startTimer(pause, retry);
  }

  async function boot(view: SignInView): Promise<Omit<DeviceOfflineState, 'booting'>> {
    const isOnlinePath = view.verified && !view.unreachable && isOnline();
    // If the session ends during the session check, the vault is locked and must not be opened again.
    const generation = access.getGeneration();
    const { user, silence } = isOnlinePath ? await askForUser(view) : {};
    silences = silence ? silences + 1 : 0;
    // If the server doesn't answer, the vault opens the same way as offline.
    const opened = user ? await openConfirmed(user, generation) : await openUnconfirmed(view, generation);
    if (silence && !opened) throw silence;
    if (typeof opened === 'string') return { legacy: opened, error: '' };
    if (opened) {
      if (!isOnlinePath) await applyStoredLanguage(opened);
      await layer.migrateLegacyQueuesOnce();
    }
    if (opened && user) {
      layer.runSync().catch(() => {}); // The components that show the queue report that it is unreadable.
      void layer.prepareOfflinePackages();
    }
    return { identity: opened ?? access.getVaultIdentity(), error: '' };
  }

  async function askForUser({
    serverUser,
  }: SignInView): Promise<{ readonly user?: User; readonly silence?: ApiError }> {
    try {
      const { user } = await serverSession.askForUser();
      if (user.id !== serverUser?.id) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
      return { user };
    } catch (failure) {
      if (!(failure instanceof ApiError && isTransientError(failure))) {
        silences = 0;
        throw failure;
      }
      if (failure.status === 429) syncState.applyRateLimit(failure.retryAfterMs);
      return { silence: failure };
    }
  }

  /** The identity of the opened vault, or the id of a user whose legacy vault must be migrated first. */
  async function openConfirmed(
    user: User,
    generation: number,
  ): Promise<OfflineIdentity | string | undefined> {
    const account = (await vault.listAccounts()).find(({ userId }) => userId === user.id);
    if (account?.format === 1) return user.id;
    return account
      ? await accounts.openDeviceVault(user, generation)
      : await accounts.createDeviceVault(user, generation);
  }

  async function openUnconfirmed(
    view: SignInView,
    generation: number,
  ): Promise<OfflineIdentity | string | undefined> {
    if (view.unauthorized) return undefined;
    const session = view.serverUser && (await accounts.readDeviceSession());
    if (session && session.userId !== view.serverUser?.id) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
    const opened = await accounts.openDeviceVault(undefined, generation);
    if (opened) return opened;
    const older = (await vault.listAccounts()).filter(({ format }) => format === 1);
    return older.length === 1 ? older[0]?.userId : undefined;
  }

  async function applyStoredLanguage({ languageMode }: OfflineIdentity): Promise<void> {
    const preferences = await vault.readVaultRecord('preferences', 'navigation');
    const mode = preferences?.languageMode ?? languageMode;
    if (mode) applyLanguageMode(mode);
  }

  async function describeFailure(
    view: SignInView,
    failure: unknown,
  ): Promise<Omit<DeviceOfflineState, 'booting'>> {
    const code =
      failure instanceof Error && failure.message !== '' ? failure.message : 'OFFLINE_PREPARE_FAILED';
    return {
      identity: isTransientError(failure) && !view.unauthorized ? findValidIdentity(view) : undefined,
      legacy: code === 'OFFLINE_MIGRATION_REQUIRED' ? await findOlderAccount(view) : undefined,
      error: failure instanceof ApiError && failure.status === 429 ? 'RATE_LIMITED' : code,
      isClockBehind: failure instanceof Error && failure.cause === CLOCK_BEHIND,
    };
  }

  function findValidIdentity({ serverUser }: SignInView): OfflineIdentity | undefined {
    const identity = access.getVaultIdentity();
    const isOwn = identity?.id === access.getVaultUserId() && (!serverUser || serverUser.id === identity.id);
    return identity && isOwn && isLeaseValid(identity, clock.now()) ? identity : undefined;
  }

  async function findOlderAccount({ serverUser }: SignInView): Promise<string | undefined> {
    if (serverUser) return serverUser.id;
    const known = await vault.listAccounts();
    return known.length === 1 ? known[0]?.userId : undefined;
  }

  function retry(): void {
    if (signIn) decide(signIn);
  }

  function start(): () => void {
    const hear = (event: Event) => {
      if (event.type === 'nrv:project-deleted') parkProject(event);
      else if (event.type.startsWith('nrv:')) show({ ...state, identity: access.getVaultIdentity() });
      else if (event.type === 'focus' || event.type === 'online') prepareWhenVerified();
      else if (!access.isVaultOpen() && isVisible()) retry();
    };
    const stopListening = listenTo(events, HEARD, hear);
    const stopRepeating = startRepeating(clock, PREPARATION_CHECK_MS, prepareWhenVerified);
    const stopScheduler = layer.startSyncScheduler();
    return () => {
      stopListening();
      stopRepeating();
      stopScheduler();
      stopWaiting();
      latestRun += 1;
      signIn = undefined;
    };
  }

  function parkProject(event: Event): void {
    const detail: unknown = event instanceof CustomEvent ? event.detail : undefined;
    const projectId =
      typeof detail === 'object' && detail && 'projectId' in detail ? detail.projectId : undefined;
    if (typeof projectId !== 'string' || !access.isVaultOpen()) return;
    layer.markProjectDeleted(projectId).catch(() => {}); // The next sync run checks the project and parks it.
  }

  function prepareWhenVerified(): void {
    const isOwnVault = signIn?.serverUser !== undefined && access.getVaultUserId() === signIn.serverUser.id;
    if (signIn?.verified && isOwnVault && isOnline()) void layer.prepareOfflinePackages();
  }

  function show(next: DeviceOfflineState): void {
    const isSame =
      state.booting === next.booting &&
      state.identity === next.identity &&
      state.legacy === next.legacy &&
      state.error === next.error &&
      state.isClockBehind === next.isClockBehind;
    if (isSame) return;
    state = next;
    for (const listener of listeners) listener();
  }

  return {
    getState: () => state,
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    start,
    follow,
    retry,
  };
}

const HEARD = [
  'nrv:offline-change',
  'nrv:offline-lock',
  'nrv:project-deleted',
  'pageshow',
  'visibilitychange',
  'focus',
  'online',
];
