import type { User } from '../../core/contracts/accounts.ts';
import { buildIdentity } from '../accounts/identityLease.ts';
import { offlineError } from '../offlineError.ts';
import type {
  OfflineClock,
  QueuedOperation,
  StoredPackage,
  VaultKind,
  VaultOperations,
  VaultRecord,
  VaultSession,
  VaultValues,
} from '../offlineTypes.ts';
import type { CachedRecord, RecordCache } from './createRecordCache.ts';
import type { VaultAccess } from './createVaultAccess.ts';
import type { VaultBudget } from './createVaultBudget.ts';
import type { VaultDatabase } from './createVaultDatabase.ts';
import type { VaultRecords } from './createVaultRecords.ts';
import { retryConflicts } from './retryConflicts.ts';
import { openRecordValue, recordKey, sealRecord } from './sealRecord.ts';
import { storeUnlessFull } from './storeUnlessFull.ts';

type Forwarded =
  | 'getVaultUserId'
  | 'getVaultIdentity'
  | 'isVaultOpen'
  | 'requireVault'
  | 'assertVaultKey'
  | 'lockVault'
  | 'tellSessionChange';
type PhotoOperations =
  'readPhotoData' | 'deletePhotoData' | 'countPhotoBytes' | 'checkPhotoBudget' | 'requestPersistentStorage';

/** Reads and writes records. Checks after every asynchronous step that the same user's vault is still open. */
export interface Vault extends Omit<VaultOperations, Forwarded | PhotoOperations> {
  readonly readValue: <Kind extends VaultKind>(
    session: VaultSession,
    kind: Kind,
    id: string,
  ) => Promise<VaultValues[Kind] | undefined>;
  readonly writeValue: <Kind extends VaultKind>(
    session: VaultSession,
    kind: Kind,
    id: string,
    value: VaultValues[Kind],
  ) => Promise<void>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly database: VaultDatabase;
  readonly records: VaultRecords;
  readonly budget: VaultBudget;
  readonly operations: RecordCache<QueuedOperation>;
  readonly packages: RecordCache<StoredPackage>;
  readonly clock: OfflineClock;
}

export function createVault(dependencies: Dependencies): Vault {
  const { access, database, records, budget, clock } = dependencies;
  const caches: Partial<Record<VaultKind, RecordCache<unknown>>> = {
    operation: dependencies.operations,
    package: dependencies.packages,
  };

  async function readValue<Kind extends VaultKind>(
    session: VaultSession,
    kind: Kind,
    id: string,
  ): Promise<VaultValues[Kind] | undefined> {
    const cache = caches[kind];
    if (cache) return takeValue(await cache.read(session, id)) as VaultValues[Kind] | undefined;
    const record = await records.read(session, kind, id);
    return record && (await openValue<Kind>(session, record));
  }

  async function openValue<Kind extends VaultKind>(session: VaultSession, record: VaultRecord) {
    const value = await openRecordValue(session, record);
    access.assertVaultKey(session);
    return value as VaultValues[Kind]; // Safe: decryption verifies the record's kind.
  }

  async function writeValue<Kind extends VaultKind>(
    session: VaultSession,
    kind: Kind,
    id: string,
    value: VaultValues[Kind],
  ): Promise<void> {
    // No space check for the identity: without a valid one the crew couldn't work offline at all.
    const checkSpace =
      kind === 'identity'
        ? undefined
        : (sealed: readonly VaultRecord[]) => budget.assertRoom(session, sealed);
    await retryConflicts(async () => {
      const { revision = 0, sequence = 0 } = (await records.read(session, kind, id)) ?? {};
      await records.write(session, [{ kind, id, basedOn: revision, sequence, value }], { checkSpace });
    });
  }

  async function readVaultRecords<Kind extends VaultKind>(kind: Kind) {
    const session = access.requireVault();
    const cache = caches[kind];
    if (cache) {
      const cached: CachedRecord<unknown>[] = [...(await cache.readAll(session)).values()];
      return cached.map((each) => takeValue(each) as VaultValues[Kind]);
    }
    const values: VaultValues[Kind][] = [];
    for (const record of await listRecords(session, kind))
      values.push(await openValue<Kind>(session, record));
    return values;
  }

  async function listRecords(session: VaultSession, kind?: VaultKind): Promise<VaultRecord[]> {
    const { userId } = session;
    const found = await database.runVaultTransaction(['records'], 'readonly', (transaction) => {
      const store = transaction.objectStore('records');
      return kind ? store.index('userKind').getAll([userId, kind]) : store.index('userId').getAll(userId);
    });
    access.assertVaultKey(session);
    return found;
  }

  async function writeIdentityLease(user: User): Promise<void> {
    if (access.getVaultUserId() !== user.id) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
    if (user.mustChangePassword) throw offlineError('PASSWORD_CHANGE_REQUIRED');
    const session = access.requireVault();
    const identity = buildIdentity(user, clock.now());
    // The server's confirmation is valid in this window even if there is no space to store it.
    await storeUnlessFull(() => writeValue(session, 'identity', 'identity', identity));
    if (!access.isCurrent(session)) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
    access.setIdentity(identity);
    access.raiseChange();
  }

  async function getDeviceId(): Promise<string> {
    const session = access.requireVault();
    const id = `device-id:${session.userId}`;
    return await database.runVaultTransaction(['meta'], 'readwrite', async (transaction) => {
      access.assertVaultKey(session);
      const meta = transaction.objectStore('meta');
      const known = (await meta.get(id))?.value;
      if (known) return known;
      const value = crypto.randomUUID();
      await meta.put({ id, value });
      return value;
    });
  }

  return {
    readValue,
    writeValue,
    listAccounts: () =>
      database.runVaultTransaction(['accounts'], 'readonly', (transaction) =>
        transaction.objectStore('accounts').getAll(),
      ),
    encryptRecord: async (kind, id, value, revision, sequence = 0) => {
      const session = access.requireVault();
      const { userId } = session;
      const header = { key: recordKey(kind, userId, id), userId, kind, revision, sequence };
      const record = await sealRecord(session, header, value);
      access.assertVaultKey(session);
      return record;
    },
    decryptRecord: async (record) => {
      const session = access.requireVault();
      const value = await openRecordValue(session, record);
      access.assertVaultKey(session);
      return value;
    },
    listVaultRecords: (kind) => listRecords(access.requireVault(), kind),
    readVaultRecord: (kind, id) => readValue(access.requireVault(), kind, id),
    readVaultRecords,
    // Cloned, since the stored value is kept in memory and frozen, while the caller may go on changing its own.
    putRecord: (kind, id, value) => writeValue(access.requireVault(), kind, id, structuredClone(value)),
    writeIdentityLease,
    getDeviceId,
  };
}

function takeValue(cached: CachedRecord<unknown> | undefined): unknown {
  if (cached && 'damage' in cached) throw cached.damage;
  return cached?.value;
}
