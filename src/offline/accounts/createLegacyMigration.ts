import type { User } from '../../core/contracts/accounts.ts';
import { isOfflineError, offlineError } from '../offlineError.ts';
import type {
  DeviceAccount,
  DeviceAccountOperations,
  DeviceKeyAccount,
  OfflineClock,
  OfflineIdentity,
  PassPhraseAccount,
  QueuedOperation,
  VaultRecord,
  VaultSession,
} from '../offlineTypes.ts';
import { isArchivedCancelled } from '../queue/classifyOperation.ts';
import { sequenceEntry } from '../queue/createEnqueuing.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import type { HoldSyncLease } from '../sync/createSyncLease.ts';
import { decodeBase64 } from '../vault/base64.ts';
import type { PhotoStorage } from '../vault/createPhotoStorage.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { type MetaEntry, SESSION_ENTRY, type VaultDatabase } from '../vault/createVaultDatabase.ts';
import { openRecordValue, recordKey } from '../vault/sealRecord.ts';
import { type DeviceAccounts, isDeviceKey } from './createDeviceAccounts.ts';

const ITERATIONS = 600_000;

interface Dependencies {
  readonly access: VaultAccess;
  readonly database: VaultDatabase;
  readonly vault: Vault;
  readonly accounts: DeviceAccounts;
  readonly queue: OperationQueue;
  readonly photos: PhotoStorage;
  readonly holdSyncLease: HoldSyncLease;
  readonly clock: OfflineClock;
}

/** Identifies one written version of a record: every write has a new IV. */
type Fingerprint = Pick<VaultRecord, 'key' | 'revision' | 'iv'>;

/**
 * Converts a legacy vault, which is opened with a pass phrase, into a device vault. The records aren't
 * re-encrypted: their data key becomes the device key.
 */
export function createLegacyMigration(
  dependencies: Dependencies,
): Pick<DeviceAccountOperations, 'unlockLegacyVault' | 'migrateLegacyVault'> {
  const { access, database, vault, accounts, queue, photos, holdSyncLease, clock } = dependencies;

  async function unlockLegacyVault(
    userId: string,
    passPhrase: string,
    serverUser?: User,
    renew = true,
  ): Promise<OfflineIdentity> {
    access.lockVault();
    const generation = access.getGeneration();
    const account = await readAccount(userId);
    if (account?.format !== 1 || account.iterations !== ITERATIONS) {
      throw offlineError('OFFLINE_VAULT_UNSUPPORTED');
    }
    try {
      const key = await unwrapKey(account, passPhrase);
      if (access.getGeneration() !== generation) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
      const session = access.unlock(key, userId);
      const identity = await vault.readValue(session, 'identity', 'identity');
      if (identity?.id !== userId) throw offlineError('OFFLINE_CORRUPT');
      const isConfirmed = serverUser?.id === userId;
      if (!isConfirmed && clock.now() > identity.expiresAt) throw offlineError('OFFLINE_LEASE_EXPIRED');
      access.setIdentity(identity);
      if (isConfirmed && renew) await vault.writeIdentityLease(serverUser);
      access.raiseChange();
      return access.getVaultIdentity() ?? identity;
    } catch (error) {
      if (access.getGeneration() === generation) access.lockVault();
      throw isOfflineError(error, 'OFFLINE_LEASE_EXPIRED')
        ? error
        : offlineError('OFFLINE_UNLOCK_FAILED', error);
    }
  }

  async function migrateLegacyVault(userId: string, passPhrase: string, serverUser?: User) {
    if (await accounts.hasDeviceLogout(userId)) throw offlineError('OFFLINE_LOGIN_REQUIRED');
    const account = await readAccount(userId);
    if (!account) throw offlineError('OFFLINE_VAULT_UNSUPPORTED');
    if (account.format === 2) return await accounts.openDeviceVault(serverUser);
    await unlockLegacyVault(userId, passPhrase, serverUser, false);
    const session = access.requireVault();
    return await holdSyncLease(session, () => convert(session, account, serverUser));
  }

  async function convert(session: VaultSession, account: PassPhraseAccount, serverUser?: User) {
    const fingerprints = await checkAllRecords(session);
    const operations = await queue.list(session);
    await checkSequence(session, operations);
    for (const operation of operations) await checkImage(session, operation);
    if (!fingerprints.some(({ key }) => key === identityKey(session))) throw offlineError('OFFLINE_CORRUPT');

    const converted: DeviceKeyAccount = {
      userId: session.userId,
      format: 2,
      deviceKey: session.key,
      enabled: true,
      migrationToken: crypto.randomUUID(),
      legacyBackup: account,
      migratedAt: new Date(clock.now()).toISOString(),
    };
    const formerSession = await switchAccount(session, converted, fingerprints);
    try {
      await openConverted(session, serverUser);
    } catch (error) {
      await switchBack(converted, account, formerSession);
      access.lockVault();
      throw error;
    }
    const pending = operations.filter(({ syncStatus }) => syncStatus !== 'SYNCED').length;
    return { records: fingerprints.length, pending };
  }

  /** A corrupt record aborts the migration before any change. Reads one record at a time: images are large. */
  async function checkAllRecords(session: VaultSession): Promise<Fingerprint[]> {
    const { userId } = session;
    const keys = await database.runVaultTransaction(['records'], 'readonly', (transaction) =>
      transaction.objectStore('records').index('userId').getAllKeys(userId),
    );
    const fingerprints: Fingerprint[] = [];
    for (const recordKeyText of keys) {
      const record = await database.runVaultTransaction(['records'], 'readonly', (transaction) =>
        transaction.objectStore('records').get(recordKeyText),
      );
      if (!record) throw offlineError('OFFLINE_LOCAL_CONFLICT');
      await openRecordValue(session, record);
      access.assertVaultKey(session);
      fingerprints.push({ key: record.key, revision: record.revision, iv: record.iv });
    }
    return fingerprints;
  }

  async function checkSequence(session: VaultSession, operations: readonly QueuedOperation[]): Promise<void> {
    const entry = await database.runVaultTransaction(['meta'], 'readonly', (transaction) =>
      transaction.objectStore('meta').get(sequenceEntry(session)),
    );
    const last = operations.at(-1)?.localSequence;
    const { sequence } = entry ?? {};
    const isSound = sequence !== undefined && Number.isSafeInteger(sequence) && sequence >= (last ?? 0);
    if (last !== undefined && !isSound) throw offlineError('OFFLINE_CORRUPT');
  }

  async function checkImage(session: VaultSession, operation: QueuedOperation): Promise<void> {
    const { wire, syncStatus } = operation;
    if (wire.operationType !== 'PHOTO_UPLOAD' || syncStatus === 'SYNCED' || isArchivedCancelled(operation))
      return;
    const image = await photos.readPhotoBytes(session, wire.operationId);
    const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', image));
    const text = Array.from(hash, (byte) => byte.toString(16).padStart(2, '0')).join('');
    if (text !== wire.payload.sha256) throw offlineError('OFFLINE_CORRUPT');
    await photos.readPhotoData(wire.operationId, true);
  }

  /** Stores the converted account. Returns the device session that it replaces, for a rollback. */
  function switchAccount(
    session: VaultSession,
    converted: DeviceKeyAccount,
    fingerprints: readonly Fingerprint[],
  ): Promise<MetaEntry | undefined> {
    const { userId } = session;
    const known = new Set(fingerprints.map(describe));
    return database.runVaultTransaction(['accounts', 'records', 'meta'], 'readwrite', async (transaction) => {
      access.assertVaultKey(session);
      const accountStore = transaction.objectStore('accounts');
      const stored = await accountStore.get(userId);
      const isSame = stored?.format === 1 && stored.wrapped === converted.legacyBackup?.wrapped;
      let count = 0;
      let cursor = await transaction.objectStore('records').index('userId').openCursor(userId);
      while (cursor && known.has(describe(cursor.value))) {
        count += 1;
        cursor = await cursor.continue();
      }
      if (!isSame || cursor || count !== known.size) throw offlineError('OFFLINE_LOCAL_CONFLICT');
      const meta = transaction.objectStore('meta');
      const formerSession = await meta.get(SESSION_ENTRY);
      await accountStore.put(converted);
      await meta.put({ id: SESSION_ENTRY, userId });
      return formerSession;
    });
  }

  async function openConverted({ userId }: VaultSession, serverUser?: User): Promise<void> {
    const stored = await readAccount(userId);
    if (stored?.format !== 2 || !isDeviceKey(stored.deviceKey)) {
      throw offlineError('OFFLINE_DEVICE_KEY_UNSUPPORTED');
    }
    const session = access.unlock(stored.deviceKey, userId);
    const identity = await vault.readValue(session, 'identity', 'identity');
    if (identity?.id !== userId) throw offlineError('OFFLINE_CORRUPT');
    access.setIdentity(identity);
    access.markOpen();
    if (serverUser) await vault.writeIdentityLease(serverUser);
    access.raiseChange();
  }

  /** Rolls back the account, but only if it is still the one that this migration has stored. */
  function switchBack(
    { userId, migrationToken }: DeviceKeyAccount,
    former: PassPhraseAccount,
    formerSession: MetaEntry | undefined,
  ): Promise<void> {
    return database.runVaultTransaction(['accounts', 'meta'], 'readwrite', async (transaction) => {
      const stored = await transaction.objectStore('accounts').get(userId);
      if (stored?.format !== 2 || stored.migrationToken !== migrationToken) return;
      await transaction.objectStore('accounts').put(former);
      const meta = transaction.objectStore('meta');
      if (formerSession) await meta.put(formerSession);
      else await meta.delete(SESSION_ENTRY);
    });
  }

  function readAccount(userId: string): Promise<DeviceAccount | undefined> {
    return database.runVaultTransaction(['accounts'], 'readonly', (transaction) =>
      transaction.objectStore('accounts').get(userId),
    );
  }

  return { unlockLegacyVault, migrateLegacyVault };
}

/** Decrypts the data key, which the legacy format stores encrypted with a key derived from the pass phrase. */
async function unwrapKey(account: PassPhraseAccount, passPhrase: string): Promise<CryptoKey> {
  const encoder = new TextEncoder();
  const phraseKey = await deriveLegacyKey(account, passPhrase);
  const algorithm = {
    name: 'AES-GCM',
    iv: decodeBase64(account.iv),
    additionalData: encoder.encode(account.userId),
  };
  const bytes = new Uint8Array(
    await crypto.subtle.decrypt(algorithm, phraseKey, decodeBase64(account.wrapped)),
  );
  try {
    return await crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, ['encrypt', 'decrypt']);
  } finally {
    bytes.fill(0);
  }
}

async function deriveLegacyKey(
  { salt, iterations }: PassPhraseAccount,
  passPhrase: string,
): Promise<CryptoKey> {
  const phrase = await crypto.subtle.importKey('raw', new TextEncoder().encode(passPhrase), 'PBKDF2', false, [
    'deriveKey',
  ]);
  const derivation = { name: 'PBKDF2', hash: 'SHA-256', salt: decodeBase64(salt), iterations };
  const algorithm = { name: 'AES-GCM', length: 256 };
  return await crypto.subtle.deriveKey(derivation, phrase, algorithm, false, ['encrypt', 'decrypt']);
}

function describe({ key, revision, iv }: Fingerprint): string {
  return `${key} ${revision} ${iv}`;
}

function identityKey({ userId }: VaultSession): string {
  return recordKey('identity', userId, 'identity');
}
