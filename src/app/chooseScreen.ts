import type { User } from '../core/contracts/accounts.ts';
import { isOfflineCapablePath } from './routes/isOfflineCapablePath.ts';

/** The result of the last session check. It stays until the next check has ended. */
export type SessionCheck =
  'none yet' | 'confirmed' | 'unauthorized' | 'rate limited' | 'unreachable' | 'failed';

export interface RootState {
  /** Without a trailing slash. */
  readonly path: string;
  readonly hasQuery: boolean;
  readonly isOnline: boolean;
  readonly serverUser: User | undefined;
  readonly lastCheck: SessionCheck;
  /** Whether a request got no answer, and the session check that followed is unanswered, too. */
  readonly isServerSilent: boolean;
  /** The user of the open vault; undefined unless the offline identity is valid. */
  readonly offlineUser: User | undefined;
  readonly isBooting: boolean;
  /** Whether the device has a legacy vault, which must first be migrated with its pass phrase. */
  readonly hasLegacyVault: boolean;
}

export type Screen = RealScreen | InterimScreen;
type RealScreen =
  'home redirect' | 'field work' | 'offline-capable table' | 'online table' | 'migration' | 'sign-in';
/** Notices that only explain why no screen can be shown yet. */
export type InterimScreen = 'connection required' | 'loading' | 'no access';

export function isInterim(screen: Screen): screen is InterimScreen {
  return screen === 'connection required' || screen === 'loading' || screen === 'no access';
}

export function chooseScreen(state: RootState): Screen {
  const { path, serverUser } = state;
  if (path === '/offline') return state.hasQuery ? 'field work' : 'home redirect';
  if (findViewer(state) === undefined) return chooseWithoutViewer(state);
  if (path === '/login') return 'home redirect';
  if (isOfflineCapablePath(path) && !serverUser?.mustChangePassword) return 'offline-capable table';
  if (isUnreachable(state)) return 'connection required';
  return serverUser ? 'online table' : 'loading';
}

function chooseWithoutViewer(state: RootState): Screen {
  if (state.hasLegacyVault) return 'migration';
  if (state.isBooting || isAwaitingServer(state)) return 'loading';
  return isUnreachable(state) ? 'no access' : 'sign-in';
}

/**
 * Returns the user whose screens are shown: the server's, or the device's user if the server has named none. While
 * the server is unreachable, this requires a valid offline identity.
 */
export function findViewer(state: RootState): User | undefined {
  const { serverUser, offlineUser } = state;
  if (state.lastCheck === 'unauthorized') return undefined;
  if (serverUser && (offlineUser || !isUnreachable(state))) return serverUser;
  return offlineUser;
}

/** Whether the first session check is still pending. */
export function isAwaitingServer({
  isOnline,
  lastCheck,
}: Pick<RootState, 'isOnline' | 'lastCheck'>): boolean {
  return isOnline && lastCheck === 'none yet';
}

export function isUnreachable({ isOnline, lastCheck }: Pick<RootState, 'isOnline' | 'lastCheck'>): boolean {
  return !isOnline || lastCheck === 'unreachable' || lastCheck === 'rate limited';
}

/** Whether the screens can only use the device's data. */
export function isLocalOnly(state: RootState): boolean {
  const { serverUser, lastCheck, isServerSilent } = state;
  return isUnreachable(state) || !serverUser || lastCheck !== 'confirmed' || isServerSilent;
}

/**
 * Whether the user's vault may be opened or created: the last session check has confirmed the user, and no
 * temporary password has to be changed first.
 */
export function isVerified({ serverUser, lastCheck }: Pick<RootState, 'serverUser' | 'lastCheck'>): boolean {
  return serverUser !== undefined && !serverUser.mustChangePassword && lastCheck === 'confirmed';
}
