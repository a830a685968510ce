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
  /** The user of the open vault, while his offline identity holds. */
  readonly offlineUser: User | undefined;
  readonly isBooting: boolean;
  /** The user whose vault still needs its pass phrase. */
  readonly legacyUserId: string | undefined;
}

export type Screen =
  | { readonly kind: 'home redirect' }
  | { readonly kind: 'field work' }
  | { readonly kind: 'offline-capable table'; readonly viewer: User }
  | { readonly kind: 'online table'; readonly user: User }
  | { readonly kind: 'connection required' }
  | { readonly kind: 'migration'; readonly userId: string }
  | { readonly kind: 'loading' }
  | { readonly kind: 'no access' }
  | { readonly kind: 'sign-in' };

/** What the root shows. */
export function chooseScreen(state: RootState): Screen {
  const { path, serverUser } = state;
  if (path === '/offline') return { kind: state.hasQuery ? 'field work' : 'home redirect' };

  const viewer = findViewer(state);
  if (viewer === undefined) return chooseWithoutViewer(state);
  if (isOfflineCapablePath(path) && !serverUser?.mustChangePassword) {
    return { kind: 'offline-capable table', viewer };
  }
  if (isUnreachable(state)) return { kind: 'connection required' };
  return serverUser ? { kind: 'online table', user: serverUser } : { kind: 'loading' };
}

function chooseWithoutViewer(state: RootState): Screen {
  if (state.legacyUserId !== undefined) return { kind: 'migration', userId: state.legacyUserId };
  if (state.isBooting || (state.isOnline && state.lastCheck === 'none yet')) return { kind: 'loading' };
  return { kind: isUnreachable(state) ? 'no access' : 'sign-in' };
}

/** The user that the screens work for: the server's, or the device's own while the server is away. */
export function findViewer(state: RootState): User | undefined {
  const { serverUser, offlineUser } = state;
  if (state.lastCheck === 'unauthorized') return undefined;
  if (serverUser && (offlineUser || !isUnreachable(state))) return serverUser;
  return offlineUser;
}

export function isUnreachable({ isOnline, lastCheck }: Pick<RootState, 'isOnline' | 'lastCheck'>): boolean {
  return !isOnline || lastCheck === 'unreachable' || lastCheck === 'rate limited';
}

/** Whether the screens have to make do with what the device holds. */
export function isLocalOnly(state: RootState): boolean {
  return isUnreachable(state) || !state.serverUser || state.lastCheck !== 'confirmed';
}

/** Whether the server has just vouched for the user, so that his vault may be opened or made. */
export function isVerified({ serverUser, lastCheck }: Pick<RootState, 'serverUser' | 'lastCheck'>): boolean {
  return serverUser !== undefined && !serverUser.mustChangePassword && lastCheck === 'confirmed';
}
