import { type DBSchema, type IDBPDatabase, type IDBPTransaction, type StoreNames, wrap } from 'idb';
import { offlineError } from '../offlineError.ts';
import type { DeviceAccount, OfflineWindow, VaultRecord, VaultSession } from '../offlineTypes.ts';
import type { VaultAccess } from './createVaultAccess.ts';
import { openRecordValue, recordKey } from './sealRecord.ts';

export const VAULT_DB_NAME = 'nrv-offline';
export const VAULT_DB_VERSION = 3;

/** Unencrypted bookkeeping: the last sequence number, the device session, sign-outs, the device's id. */
export interface MetaEntry {
  readonly id: string;
  readonly userId?: string;
  readonly sequence?: number;
  readonly value?: string;
}

export interface LeaseEntry {
  readonly id: string;
  readonly token: string;
  readonly until: number;
  /** Whether the holder also has a Web Lock, which is released when its window closes. */
  readonly hasLock?: boolean;
}

export interface VaultSchema extends DBSchema {
  accounts: { key: string; value: DeviceAccount };
  records: {
    key: string;
    value: VaultRecord;
    indexes: { userId: string; userKind: [string, string] };
  };
  meta: { key: string; value: MetaEntry };
  leases: { key: string; value: LeaseEntry };
}
type StoreName = StoreNames<VaultSchema>;
type Connection = Promise<IDBPDatabase<VaultSchema>>;

export type VaultTransaction<
  Stores extends StoreName[] = StoreName[],
  Mode extends IDBTransactionMode = 'readwrite',
> = IDBPTransaction<VaultSchema, Stores, Mode>;

export interface VaultDatabase {
  /**
   * Runs `body` in one transaction, which ends early if `body` awaits anything but the transaction's requests. If
   * the browser has closed the connection, `body` runs again: its effects outside the transaction must be
   * idempotent.
   */
  readonly runVaultTransaction: <Stores extends StoreName[], Mode extends 'readonly' | 'readwrite', Result>(
    stores: Stores,
    mode: Mode,
    body: (transaction: VaultTransaction<Stores, Mode>) => Promise<Result> | Result,
    durability?: 'strict' | 'relaxed',
  ) => Promise<Result>;
  readonly close: () => void;
}

type DatabaseWindow = Pick<OfflineWindow, 'databaseFactory' | 'databaseName' | 'events'>;

let preopened: Connection | undefined;

/** Opens the application's database before the code that reads it has been loaded. */
export function preopenDatabase(): void {
  preopened = openDatabase(indexedDB, VAULT_DB_NAME);
  preopened.catch(() => {}); // The first user of the connection handles the error.
}

function takePreopened(name: string): Connection | undefined {
  if (name !== VAULT_DB_NAME) return undefined;
  const taken = preopened;
  preopened = undefined;
  return taken;
}

export function createVaultDatabase(window: DatabaseWindow, access: VaultAccess): VaultDatabase {
  const { databaseFactory: factory, databaseName: name, events } = window;
  let connection: Connection | undefined;

  async function runVaultTransaction<
    Stores extends StoreName[],
    Mode extends 'readonly' | 'readwrite',
    Result,
  >(
    stores: Stores,
    mode: Mode,
    body: (transaction: VaultTransaction<Stores, Mode>) => Promise<Result> | Result,
    durability: 'strict' | 'relaxed' = 'strict',
  ): Promise<Result> {
    const run = async (opened: Connection) =>
      runOnce((await opened).transaction(stores, mode, { durability }), body);
    const opened = openVaultDb();
    try {
      return await run(opened);
    } catch (error) {
      // Browsers close the connections of background windows. Nothing was written then, so retrying is safe.
      if (!isConnectionLost(error)) throw error;
      if (connection === opened) connection = undefined;
      return await run(openVaultDb());
    }
  }

  function openVaultDb(): Connection {
    if (connection) return connection;
    const opening = (takePreopened(name) ?? openDatabase(factory, name)).then(async (database) => {
      const forget = () => {
        if (connection === opening) connection = undefined;
      };
      database.addEventListener('close', forget);
      // Another window needs a newer version of the database, which this window doesn't support.
      database.addEventListener('versionchange', () => {
        access.lockVault();
        forget();
      });
      if (access.isVaultOpen()) await lockIfDeleted(database, access.requireVault());
      return database;
    });
    connection = opening;
    opening.catch(() => {
      if (connection === opening) connection = undefined;
    });
    return opening;
  }

  /**
   * The browser may have closed the connection because it deleted the database, and the vault's key with it. Nobody
   * could ever read what this window would store from now on. The check of the session opens a new vault.
   */
  async function lockIfDeleted(database: IDBPDatabase<VaultSchema>, session: VaultSession): Promise<void> {
    const identity = await database.get('records', recordKey('identity', session.userId, 'identity'));
    const isReadable = identity && (await openRecordValue(session, identity).then(Boolean, () => false));
    if (isReadable || !access.isCurrent(session)) return;
    access.lockVault();
    events.dispatchEvent(new Event('nrv:session-change'));
  }

  return {
    runVaultTransaction,
    close: () => {
      connection?.then((database) => database.close()).catch(() => {}); // The database was never opened.
      connection = undefined;
    },
  };
}

async function runOnce<Stores extends StoreName[], Mode extends 'readonly' | 'readwrite', Result>(
  transaction: VaultTransaction<Stores, Mode>,
  body: (transaction: VaultTransaction<Stores, Mode>) => Promise<Result> | Result,
): Promise<Result> {
  const ending = transaction.done.then(
    () => undefined,
    (error: unknown) => error ?? offlineError('OFFLINE_WRITE_FAILED'),
  );
  let result: Result;
  try {
    result = await body(transaction);
  } catch (error) {
    abort(transaction);
    const abortedBy = await ending;
    // On a full disk the transaction aborts first, and its requests then fail with an AbortError.
    throw readFailure(isAbort(error) ? abortedBy : error);
  }
  // Only a write has to wait until the transaction has completed.
  if (transaction.mode === 'readonly') return result;
  const failure = await ending;
  if (failure !== undefined) throw readFailure(failure);
  return result;
}

function abort(transaction: { abort: () => void }): void {
  try {
    transaction.abort();
  } catch {
    // The transaction had already ended.
  }
}

function readFailure(error: unknown): unknown {
  return error instanceof DOMException && error.name === 'QuotaExceededError'
    ? offlineError('OFFLINE_QUOTA', error)
    : error;
}

function isAbort(error: unknown): boolean {
  return error instanceof DOMException && error.name === 'AbortError';
}

function isConnectionLost(error: unknown): boolean {
  return isAbort(error) || (error instanceof DOMException && error.name === 'InvalidStateError');
}

function openDatabase(factory: IDBFactory, name: string): Promise<IDBPDatabase<VaultSchema>> {
  return new Promise((resolve, reject) => {
    const request = factory.open(name, VAULT_DB_VERSION);
    let isGivenUp = false;
    request.onupgradeneeded = () => addMissingStores(request);
    request.onblocked = () => {
      isGivenUp = true;
      reject(offlineError('OFFLINE_SCHEMA_BLOCKED'));
    };
    request.onerror = () => {
      const isNewer = request.error?.name === 'VersionError';
      reject(isNewer ? offlineError('OFFLINE_SCHEMA_BLOCKED', request.error) : request.error);
    };
    request.onsuccess = () => {
      // Lets a newer build upgrade the database, even if no code has used this connection yet.
      request.result.addEventListener('versionchange', () => request.result.close());
      if (isGivenUp) request.result.close();
      else resolve(wrap(request.result) as IDBPDatabase<VaultSchema>); // Safe: see `addMissingStores`.
    };
  });
}

function addMissingStores({ result: database, transaction }: IDBOpenDBRequest): void {
  const keyPaths = { accounts: 'userId', records: 'key', meta: 'id', leases: 'id' };
  for (const [store, keyPath] of Object.entries(keyPaths)) {
    if (!database.objectStoreNames.contains(store)) database.createObjectStore(store, { keyPath });
  }
  const records = transaction?.objectStore('records');
  if (records && !records.indexNames.contains('userId')) records.createIndex('userId', 'userId');
  if (records && !records.indexNames.contains('userKind')) {
    records.createIndex('userKind', ['userId', 'kind']);
  }
}
