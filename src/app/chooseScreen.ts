import type { User } from '../core/contracts/accounts.ts';
import { isOfflineCapablePath } from './routes/isOfflineCapablePath.ts';

/** How the last check of the server session ended. It holds until the next one has ended. */
export type SessionCheck =
  'none yet' | 'confirmed' | 'unauthorized' | 'rate limited' | 'unreachable' | 'failed';

export interface RootState {
  /** Without a trailing slash. */
  readonly path: string;
  readonly hasQuery: boolean;
  readonly isOnline: boolean;
  readonly serverUser: User | undefined;
  readonly lastCheck: SessionCheck;
  /** A request went unanswered, and so does the check that followed. */
  readonly isServerSilent: boolean;
  /** The user of the open vault, while his offline identity holds. */
  readonly offlineUser: User | undefined;
  readonly isBooting: boolean;
  /** A vault on this device still needs its pass phrase. */
  readonly hasLegacyVault: boolean;
}

export type Screen = RealScreen | InterimScreen;
type RealScreen =
  'home redirect' | 'field work' | 'offline-capable table' | 'online table' | 'migration' | 'sign-in';
/** What only tells why nothing else can be shown yet. */
export type InterimScreen = 'connection required' | 'loading' | 'no access';

export function isInterim(screen: Screen): screen is InterimScreen {
  return screen === 'connection required' || screen === 'loading' || screen === 'no access';
}

/** What the root shows. */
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

/** The user that the screens work for: the server's, or the device's own while the server is away. */
export function findViewer(state: RootState): User | undefined {
  const { serverUser, offlineUser } = state;
  if (state.lastCheck === 'unauthorized') return undefined;
  if (serverUser && (offlineUser || !isUnreachable(state))) return serverUser;
  return offlineUser;
}

/** Whether the server's first word on who is at work is still to come. */
export function isAwaitingServer({
  isOnline,
  lastCheck,
}: Pick<RootState, 'isOnline' | 'lastCheck'>): boolean {
  return isOnline && lastCheck === 'none yet';
}

export function isUnreachable({ isOnline, lastCheck }: Pick<RootState, 'isOnline' | 'lastCheck'>): boolean {
  return !isOnline || lastCheck === 'unreachable' || lastCheck === 'rate limited';
}

/** Whether the screens have to make do with what the device holds. */
export function isLocalOnly(state: RootState): boolean {
  const { serverUser, lastCheck, isServerSilent } = state;
  return isUnreachable(state) || !serverUser || lastCheck !== 'confirmed' || isServerSilent;
}

/** Whether the server has just vouched for the user, so that his vault may be opened or made. */
export function isVerified({ serverUser, lastCheck }: Pick<RootState, 'serverUser' | 'lastCheck'>): boolean {
  return serverUser !== undefined && !serverUser.mustChangePassword && lastCheck === 'confirmed';
}
