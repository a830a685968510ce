import { offlineError } from '../offlineError.ts';
import type { OfflineIdentity, OfflineWindow, VaultSession } from '../offlineTypes.ts';

/** Which records changed, with their new sizes; 0 for a deleted one. Older builds leave the list out. */
export type RecordChanges = readonly (readonly [key: string, bytes: number])[];

interface WindowMessage {
  readonly userId: string;
  readonly lock?: boolean;
  readonly changed?: RecordChanges;
  /** Somebody has signed in or out; concerns every window, whoever's vault is open there. */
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
  /** Raised by every lock: who waits in between learns that the vault isn't his any more. */
  readonly getGeneration: () => number;
  readonly unlock: (key: CryptoKey, userId: string) => VaultSession;
  readonly setIdentity: (identity: OfflineIdentity) => void;
  /** From now on the vault counts as open under its device key. */
  readonly markOpen: () => void;
  readonly lockOtherWindows: (userId: string) => void;
  /** Tells this window's listeners alone. */
  readonly raiseChange: () => void;
  /** Tells the user's other windows which records change; without a list, that they can't rely on what they know. */
  readonly tellOtherWindows: (userId: string, changed?: RecordChanges) => void;
  readonly tellSessionChange: () => void;
  readonly subscribe: (listener: AccessListener) => () => void;
  readonly close: () => void;
}

interface AccessListener {
  readonly onLock: () => void;
  readonly onForeignChange?: (changed: RecordChanges | undefined) => void;
}

/** Who may read the vault in this window: key, user and identity live only here and only until the next lock. */
export function createVaultAccess({ events, channel }: OfflineWindow): VaultAccess {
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
      // A closed channel belongs to a window that is going away.
    }
  }

  function hear({ data }: MessageEvent): void {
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
    close: () => channel?.removeEventListener('message', hear),
  };
}

function isWindowMessage(data: unknown): data is WindowMessage {
  return typeof data === 'object' && data !== null && 'userId' in data && typeof data.userId === 'string';
}
