import type { User } from '../../core/contracts/accounts.ts';
import { createMutex } from '../createMutex.ts';
import { isDuplicateKey, isOfflineError, offlineError } from '../offlineError.ts';
import type {
  DeviceAccount,
  DeviceAccountOperations,
  DeviceKeyAccount,
  OfflineClock,
  OfflineIdentity,
  VaultRecord,
  VaultSession,
} from '../offlineTypes.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { logoutEntry, SESSION_ENTRY, type VaultDatabase } from '../vault/createVaultDatabase.ts';
import { openRecordValue, recordKey, sealRecord } from '../vault/sealRecord.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { buildIdentity, CLOCK_BEHIND, isClockBehind, isLeaseValid } from './identityLease.ts';

export type DeviceAccounts = Omit<DeviceAccountOperations, 'unlockLegacyVault' | 'migrateLegacyVault'>;

interface Dependencies {
  readonly access: VaultAccess;
  readonly database: VaultDatabase;
  readonly vault: Vault;
  readonly clock: OfflineClock;
  /** Requests persistent storage, so that the browser doesn't evict the vault. */
  readonly keepStorage: () => void;
}

interface StoredDevice {
  readonly hasLogout: boolean;
  readonly account?: DeviceAccount | undefined;
  readonly identity?: VaultRecord | undefined;
}

/** Opens a user's vault after a confirmed sign-in, or without a sign-in for the user of the device session. */
export function createDeviceAccounts(dependencies: Dependencies): DeviceAccounts {
  const { access, database, vault, clock, keepStorage } = dependencies;
  const runExclusive = createMutex();

  function readAccount(userId: string): Promise<DeviceAccount | undefined> {
    return database.runVaultTransaction(['accounts'], 'readonly', (transaction) =>
      transaction.objectStore('accounts').get(userId),
    );
  }

  async function readDeviceSession() {
    const entry = await database.runVaultTransaction(['meta'], 'readonly', (transaction) =>
      transaction.objectStore('meta').get(SESSION_ENTRY),
    );
    return entry?.userId === undefined ? undefined : { userId: entry.userId };
  }

  async function hasDeviceLogout(userId: string): Promise<boolean> {
    const entry = await database.runVaultTransaction(['meta'], 'readonly', (transaction) =>
      transaction.objectStore('meta').get(logoutEntry(userId)),
    );
    return entry !== undefined;
  }

  async function switchDeviceSession(userId: string): Promise<void> {
    const openUserId = access.getVaultUserId();
    if (openUserId !== '' && openUserId !== userId) access.lockVault(true);
    const session = await readDeviceSession();
    if (!session || session.userId === userId) return;
    let endedUserId: string | undefined;
    const isStored = await storeUnlessFull(async () => {
      endedUserId = await endOtherSession(userId, disableAccount);
    });
    // Disk full: only delete the session entry. A delete needs no free space, and without the entry the vault no
    // longer opens without a sign-in.
    if (!isStored) endedUserId = await endOtherSession(userId);
    // The other user's vault may be open in other windows even if it was never open in this one.
    if (endedUserId !== undefined) access.lockOtherWindows(endedUserId);
  }

  /** Ends another user's device session. Returns that user's id, or undefined if there was no such session. */
  function endOtherSession(userId: string, disable?: typeof disableAccount): Promise<string | undefined> {
    return database.runVaultTransaction(['accounts', 'meta'], 'readwrite', async (transaction) => {
      const meta = transaction.objectStore('meta');
      const other = (await meta.get(SESSION_ENTRY))?.userId;
      if (other === undefined || other === userId) return undefined;
      await disable?.(transaction.objectStore('accounts'), other);
      await meta.delete(SESSION_ENTRY);
      return other;
    });
  }

  async function clearDeviceLogout(userId: string): Promise<void> {
    await switchDeviceSession(userId);
    await database.runVaultTransaction(['meta'], 'readwrite', (transaction) =>
      transaction.objectStore('meta').delete(logoutEntry(userId)),
    );
  }

  async function createDeviceVault(
    serverUser: User,
    initialGeneration = access.getGeneration(),
  ): Promise<OfflineIdentity> {
    const userId = serverUser.id;
    if (serverUser.mustChangePassword) throw offlineError('PASSWORD_CHANGE_REQUIRED');
    if (await hasDeviceLogout(userId)) throw offlineError('OFFLINE_LOGIN_REQUIRED');
    if (!globalThis.isSecureContext || !globalThis.crypto?.subtle)
      throw offlineError('OFFLINE_SECURE_CONTEXT');
    const known = await readAccount(userId);
    if (known?.format === 1) throw offlineError('OFFLINE_MIGRATION_REQUIRED');
    const opened = known && (await openDeviceVault(serverUser, initialGeneration));
    if (opened) return opened;

    assertGeneration(initialGeneration);
    access.lockVault();
    const generation = access.getGeneration();
    const deviceKey = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ]);
    assertGeneration(generation);
    try {
      const session = access.unlock(deviceKey, userId);
      await storeNewAccount(session, buildIdentity(serverUser, clock.now()));
      const { account: stored, identity: record } = await readDevice(userId);
      if (stored?.format !== 2 || !isDeviceKey(stored.deviceKey)) {
        throw offlineError('OFFLINE_DEVICE_KEY_UNSUPPORTED');
      }
      access.assertVaultKey(session);
      const identity = await openIdentity(access.unlock(stored.deviceKey, userId), record);
      keepStorage();
      return finishOpening(identity);
    } catch (error) {
      access.lockVault();
      // Another window has created the account at the same time: open that one.
      const opened = isDuplicateKey(error) && (await openDeviceVault(serverUser));
      if (opened) return opened;
      throw error;
    }
  }

  async function storeNewAccount(session: VaultSession, identity: OfflineIdentity): Promise<void> {
    const { userId } = session;
    const header = {
      key: recordKey('identity', userId, 'identity'),
      userId,
      kind: 'identity' as const,
      revision: 1,
      sequence: 0,
    };
    const record = await sealRecord(session, header, identity);
    access.assertVaultKey(session);
    await database.runVaultTransaction(['accounts', 'records', 'meta'], 'readwrite', async (transaction) => {
      access.assertVaultKey(session);
      await transaction.objectStore('accounts').add(newAccount(session, clock.now()));
      const records = transaction.objectStore('records');
      // The key of older records was lost with their account. Unreadable, they would block the new vault.
      const lostKeys = await records.index('userId').getAllKeys(userId);
      await Promise.all([
        ...lostKeys.map((key) => records.delete(key)),
        records.add(record),
        transaction.objectStore('meta').put({ id: SESSION_ENTRY, userId }),
      ]);
    });
  }

  async function openDeviceVault(
    serverUser?: User,
    generation = access.getGeneration(),
  ): Promise<OfflineIdentity | undefined> {
    const isConfirmed = serverUser !== undefined;
    const found = await findOpenable(isConfirmed, serverUser?.id);
    if (!found) return undefined;
    const { userId, deviceKey } = found.account;

    const current = access.getVaultIdentity();
    if (access.isVaultOpen() && current?.id === userId && isLeaseValid(current, clock.now())) {
      if (serverUser) await vault.writeIdentityLease(serverUser);
      return access.getVaultIdentity();
    }
    assertGeneration(generation);
    access.lockVault();
    try {
      const session = access.unlock(deviceKey, userId);
      // Before `unlock`, this window ignores lock messages from others. Read again, since it may have missed a
      // sign-out.
      const foundAgain = await findOpenable(isConfirmed, userId);
      if (!foundAgain) throw offlineError('OFFLINE_LOGIN_REQUIRED');
      const identity = await openOrRenewIdentity(session, foundAgain.identity, serverUser);
      if (serverUser) await takeDeviceSession(session, serverUser);
      return finishOpening(access.getVaultIdentity() ?? identity);
    } catch (error) {
      access.lockVault();
      throw error;
    }
  }

  /**
   * Returns the account with its encrypted identity, or undefined if there is none that may be opened. Without
   * `askedUserId`, looks for the device session's user.
   */
  async function findOpenable(isConfirmed: boolean, askedUserId?: string) {
    const { hasLogout, account, identity } = await readDevice(askedUserId);
    if (hasLogout) throw offlineError('OFFLINE_LOGIN_REQUIRED');
    if (!account) return undefined;
    if (account.format === 1) throw offlineError('OFFLINE_MIGRATION_REQUIRED');
    if (!isConfirmed && !account.enabled) return undefined;
    if (!isDeviceKey(account.deviceKey)) throw offlineError('OFFLINE_DEVICE_KEY_UNSUPPORTED');
    return { account, identity };
  }

  /** One transaction for everything: an offline start renders nothing until this has finished. */
  function readDevice(askedUserId: string | undefined): Promise<StoredDevice> {
    return database.runVaultTransaction(['accounts', 'meta', 'records'], 'readonly', async (transaction) => {
      const meta = transaction.objectStore('meta');
      const userId = askedUserId ?? (await meta.get(SESSION_ENTRY))?.userId;
      if (userId === undefined) return { hasLogout: false };
      const [logout, account, identity] = await Promise.all([
        meta.get(logoutEntry(userId)),
        transaction.objectStore('accounts').get(userId),
        transaction.objectStore('records').get(recordKey('identity', userId, 'identity')),
      ]);
      return { hasLogout: logout !== undefined, account, identity };
    });
  }

  /**
   * A corrupt identity record would make the queue inaccessible, so a user confirmed by the server gets a new one.
   */
  async function openOrRenewIdentity(
    session: VaultSession,
    record: VaultRecord | undefined,
    serverUser?: User,
  ): Promise<OfflineIdentity> {
    try {
      const identity = await openIdentity(session, record);
      const now = clock.now();
      if (!serverUser && !isLeaseValid(identity, now)) {
        throw offlineError(
          'OFFLINE_LEASE_EXPIRED',
          isClockBehind(identity.verifiedAt, now) ? CLOCK_BEHIND : undefined,
        );
      }
      return identity;
    } catch (error) {
      if (!serverUser || !isOfflineError(error, 'OFFLINE_CORRUPT')) throw error;
      return buildIdentity(serverUser, clock.now());
    }
  }

  async function openIdentity(
    session: VaultSession,
    record: VaultRecord | undefined,
  ): Promise<OfflineIdentity> {
    // The cast is safe: decryption verifies the record's kind.
    const identity = record && ((await openRecordValue(session, record)) as OfflineIdentity);
    access.assertVaultKey(session);
    if (identity?.id !== session.userId) throw offlineError('OFFLINE_CORRUPT');
    return identity;
  }

  async function takeDeviceSession(session: VaultSession, serverUser: User): Promise<void> {
    await vault.writeIdentityLease(serverUser);
    const store = () =>
      database.runVaultTransaction(['accounts', 'meta'], 'readwrite', async (transaction) => {
        access.assertVaultKey(session);
        const accounts = transaction.objectStore('accounts');
        const account = await accounts.get(session.userId);
        if (account?.format === 2) await accounts.put({ ...account, enabled: true });
        await transaction.objectStore('meta').put({ id: SESSION_ENTRY, userId: session.userId });
      });
    // A full disk must not lock users out: their undelivered work may be what fills it.
    await storeUnlessFull(store);
    access.assertVaultKey(session);
  }

  function finishOpening(identity: OfflineIdentity): OfflineIdentity {
    access.setIdentity(identity);
    access.markOpen();
    access.raiseChange();
    return identity;
  }

  function assertGeneration(generation: number): void {
    if (access.getGeneration() !== generation) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
  }

  async function logoutDevice(userId = access.getVaultUserId()): Promise<void> {
    if (userId === '') {
      access.lockVault(true);
      return;
    }
    await database.runVaultTransaction(['accounts', 'meta'], 'readwrite', async (transaction) => {
      const meta = transaction.objectStore('meta');
      await meta.put({ id: logoutEntry(userId), userId });
      await disableAccount(transaction.objectStore('accounts'), userId);
      if ((await meta.get(SESSION_ENTRY))?.userId === userId) await meta.delete(SESSION_ENTRY);
    });
    access.lockOtherWindows(userId);
    access.lockVault();
  }

  return {
    hasDeviceLogout,
    readDeviceSession,
    switchDeviceSession,
    clearDeviceLogout,
    // Serialized: if the app start and a screen call them at the same time, the second call finds the vault open.
    createDeviceVault: (serverUser, generation) =>
      runExclusive(() => createDeviceVault(serverUser, generation)),
    openDeviceVault: (serverUser, generation) => runExclusive(() => openDeviceVault(serverUser, generation)),
    logoutDevice,
  };
}

/** Whether this is a 256-bit AES-GCM key whose bytes no script can read. */
export function isDeviceKey(key: CryptoKey): boolean {
  const { type, extractable, usages } = key;
  const algorithm = key.algorithm as AesKeyAlgorithm; // Safe: `length` is only read for AES-GCM.
  return (
    type === 'secret' &&
    !extractable &&
    algorithm.name === 'AES-GCM' &&
    algorithm.length === 256 &&
    usages.includes('encrypt') &&
    usages.includes('decrypt')
  );
}

function newAccount({ key, userId }: VaultSession, now: number): DeviceKeyAccount {
  return {
    userId,
    format: 2,
    deviceKey: key,
    enabled: true,
    migrationToken: crypto.randomUUID(),
    migratedAt: new Date(now).toISOString(),
  };
}

async function disableAccount(
  accounts: {
    readonly get: (userId: string) => Promise<DeviceAccount | undefined>;
    readonly put: (account: DeviceAccount) => Promise<unknown>;
  },
  userId: string,
): Promise<void> {
  const account = await accounts.get(userId);
  if (account?.format === 2) await accounts.put({ ...account, enabled: false });
}
