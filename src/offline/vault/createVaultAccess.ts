import { listenTo } from '../../core/platform/listenTo.ts';
import { offlineError } from '../offlineError.ts';
import type { OfflineIdentity, OfflineWindow, VaultSession } from '../offlineTypes.ts';

/** The changed records with their new sizes; 0 for a deleted one. */
export type RecordChanges = readonly (readonly [key: string, bytes: number])[];

interface WindowMessage {
  readonly userId: string;
  readonly lock?: boolean;
  /** Absent after a failed write, and in messages from older builds. */
  readonly changed?: RecordChanges;
  /** Whether a user has signed in or out. Concerns every window, whichever user's vault is open there. */
  readonly session?: boolean;
}

export interface VaultAccess {
  readonly getVaultUserId: () => string;
  readonly getVaultIdentity: () => OfflineIdentity | undefined;
  readonly isVaultOpen: () => boolean;
  readonly requireVault: () => VaultSession;
  readonly isCurrent: (session: VaultSession) => boolean;
  readonly assertVaultKey: (session: VaultSession) => void;
  readonly lockVault: (broadcast?: boolean) => void;
  /** Incremented by every lock, so that async code can detect that the vault was locked in the meantime. */
  readonly getGeneration: () => number;
  readonly unlock: (key: CryptoKey, userId: string) => VaultSession;
  readonly setIdentity: (identity: OfflineIdentity) => void;
  /** Marks the vault as opened with its device key. */
  readonly markOpen: () => void;
  readonly lockOtherWindows: (userId: string) => void;
  /** Dispatches "nrv:offline-change" in this window only. */
  readonly raiseChange: () => void;
  /** Tells the user's other windows which records have changed. Without a list, they check all cached records. */
  readonly tellOtherWindows: (userId: string, changed?: RecordChanges) => void;
  readonly tellSessionChange: () => void;
  readonly subscribe: (listener: AccessListener) => () => void;
  readonly close: () => void;
}

interface AccessListener {
  readonly onLock: () => void;
  readonly onForeignChange?: (changed: RecordChanges | undefined) => void;
}

/** Controls this window's access to the vault. Key, user and identity stay in memory until the next lock. */
export function createVaultAccess({
  events,
  channel,
}: Pick<OfflineWindow, 'events' | 'channel'>): VaultAccess {
  const listeners = new Set<AccessListener>();
  let session: VaultSession | undefined;
  let identity: OfflineIdentity | undefined;
  let isOpen = false;
  let generation = 0;

  function lockVault(broadcast = false): void {
    generation += 1;
    if (broadcast && session) lockOtherWindows(session.userId);
    session = undefined;
    identity = undefined;
    isOpen = false;
    for (const listener of listeners) listener.onLock();
    events.dispatchEvent(new Event('nrv:offline-lock'));
  }

  function lockOtherWindows(userId: string): void {
    post({ userId, lock: true });
  }

  function isCurrent({ key, userId }: VaultSession): boolean {
    return session?.key === key && session.userId === userId;
  }

  function assertVaultKey(asked: VaultSession): void {
    if (!isCurrent(asked)) throw offlineError('OFFLINE_LOCKED');
  }

  function tellOtherWindows(userId: string, changed?: RecordChanges): void {
    post(changed ? { userId, changed } : { userId });
  }

  function raiseChange(): void {
    events.dispatchEvent(new Event('nrv:offline-change'));
  }

  function post(message: WindowMessage): void {
    try {
      channel?.postMessage(message);
    } catch {
      // A closed channel belongs to a window that is being closed.
    }
  }

  function hear({ data }: Pick<MessageEvent, 'data'>): void {
    if (!isWindowMessage(data)) return;
    if (data.session) events.dispatchEvent(new Event('nrv:session-change'));
    if (data.userId !== session?.userId) return;
    if (data.lock) {
      lockVault();
      return;
    }
    for (const listener of listeners) listener.onForeignChange?.(data.changed);
    raiseChange();
  }
  channel?.addEventListener('message', hear);
  // Safari keeps a page in memory after the user has left it, but delivers no messages to it. When the user returns,
  // others may have signed in, and any record may have changed.
  const stopListening = listenTo(events, ['pageshow'], (event) => {
    if ('persisted' in event && event.persisted) {
      hear({ data: { userId: session?.userId ?? '', session: true } });
    }
  });

  return {
    getVaultUserId: () => session?.userId ?? '',
    getVaultIdentity: () => identity,
    isVaultOpen: () => isOpen && session !== undefined,
    requireVault: () => {
      if (!session) throw offlineError('OFFLINE_LOCKED');
      return session;
    },
    isCurrent,
    assertVaultKey,
    lockVault,
    getGeneration: () => generation,
    unlock: (key, userId) => {
      session = { key, userId };
      return session;
    },
    setIdentity: (newIdentity) => {
      identity = newIdentity;
    },
    markOpen: () => {
      isOpen = true;
    },
    lockOtherWindows,
    raiseChange,
    tellOtherWindows,
    tellSessionChange: () => post({ userId: '', session: true }),
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    close: () => {
      channel?.removeEventListener('message', hear);
      stopListening();
    },
  };
}

function isWindowMessage(data: unknown): data is WindowMessage {
  return typeof data === 'object' && data !== null && 'userId' in data && typeof data.userId === 'string';
}
