import { type DBSchema, type IDBPDatabase, type IDBPTransaction, type StoreNames, wrap } from 'idb';
import { listenTo } from '../../core/platform/listenTo.ts';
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

/** Key of the `meta` entry that names the user whose vault may be opened without a sign-in. */
export const SESSION_ENTRY = 'device-session';

/** Key of the `meta` entry that exists from the user's sign-out to the next sign-in. */
export function logoutEntry(userId: string): string {
  return `device-logout:${userId}`;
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
type Abortable = EventTarget & Pick<IDBTransaction, 'abort'>;

export type VaultTransaction<
  Stores extends StoreName[] = StoreName[],
  Mode extends IDBTransactionMode = 'readwrite',
> = IDBPTransaction<VaultSchema, Stores, Mode>;

export interface VaultDatabase {
  /**
   * Runs `body` in one transaction, which ends early if `body` awaits anything but the transaction's requests. If
   * the browser has closed the connection, or if the user has left the page and returned, `body` runs again: its
   * effects outside the transaction must be idempotent.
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
  preopened = openDatabase(indexedDB, VAULT_DB_NAME, window);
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
  // A left page that the browser keeps in memory can't open a new connection until the user returns. So it starts no
  // further transaction.
  const stopListening = listenTo(events, ['pagehide'], closeVaultDb);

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
    const run = async (opened: Connection) => {
      const transaction = (await opened).transaction(stores, mode, { durability });
      abortWhenLeft(transaction, events);
      return runOnce(transaction, body);
    };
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
    const opened = takePreopened(name) ?? openDatabase(factory, name, events);
    const opening = opened.catch(throwOpeningError).then(async (database) => {
      const forget = () => {
        if (connection === opening) connection = undefined;
      };
      database.addEventListener('close', () => {
        forget();
        openVaultDb().catch(() => {}); // Finds out before the next entry whether the database can still be used.
      });
      // Another window needs a newer version of the database, which this window doesn't support.
      database.addEventListener('versionchange', () => {
        access.lockVault();
        forget();
      });
      if (access.isVaultOpen()) await lockIfEnded(database, access.requireVault());
      return database;
    });
    connection = opening;
    opening.catch(() => {
      if (connection === opening) connection = undefined;
    });
    return opening;
  }

  function throwOpeningError(error: unknown): never {
    // Safari's message. On a full disk, Chrome also throws an `UnknownError`, but a reload wouldn't help there.
    const isLost = error instanceof DOMException && error.message.includes('Database server lost');
    if (!isLost) throw error;
    // Safari's database process has ended. The page can't use the database again until it is reloaded.
    events.dispatchEvent(new Event('nrv:storage-lost'));
    throw offlineError('OFFLINE_STORAGE_LOST', error);
  }

  /**
   * The browser may have closed the connection because it deleted the database, and the vault's key with it. Nobody
   * could ever read what this window would store from now on. The check of the session opens a new vault.
   *
   * The connection is also opened again when the user returns to a left page. In the meantime, the user may have signed
   * out on another page.
   */
  async function lockIfEnded(database: IDBPDatabase<VaultSchema>, session: VaultSession): Promise<void> {
    const { userId } = session;
    const transaction = database.transaction(['meta', 'records']);
    abortWhenLeft(transaction, events);
    const meta = transaction.objectStore('meta');
    // Not `enabled` of the account: on a full disk, that stays false after a sign-in.
    const [logout, owner, identity] = await Promise.all([
      meta.get(logoutEntry(userId)),
      meta.get(SESSION_ENTRY),
      transaction.objectStore('records').get(recordKey('identity', userId, 'identity')),
    ]);
    const isSignedOut = logout !== undefined || (owner !== undefined && owner.userId !== userId);
    const isReadable = identity && (await openRecordValue(session, identity).then(Boolean, () => false));
    if ((isReadable && !isSignedOut) || !access.isCurrent(session)) return;
    access.lockVault();
    events.dispatchEvent(new Event('nrv:session-change'));
  }

  function closeVaultDb(): void {
    connection?.then((database) => database.close()).catch(() => {}); // The database was never opened.
    connection = undefined;
  }

  return {
    runVaultTransaction,
    close: () => {
      stopListening();
      closeVaultDb();
    },
  };
}

/**
 * Browsers keep a page in memory after the user has left it. In Safari, its unfinished transactions would block the
 * database for all other pages.
 */
function abortWhenLeft(transaction: Abortable, events: EventTarget): void {
  const stopListening = listenTo(events, ['pagehide'], (event) => {
    if ('persisted' in event && event.persisted) abort(transaction);
  });
  listenTo(transaction, ['complete', 'abort'], stopListening);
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

function abort(transaction: Abortable): void {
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

/** Databases whose upgrade waits until another window closes an older version. */
const blockedNames = new Set<string>();

function openDatabase(
  factory: IDBFactory,
  name: string,
  events: EventTarget,
): Promise<IDBPDatabase<VaultSchema>> {
  // The browser queues further requests behind the blocked one, without any event.
  if (blockedNames.has(name)) return Promise.reject(offlineError('OFFLINE_SCHEMA_BLOCKED'));
  return new Promise((resolve, reject) => {
    const request = factory.open(name, VAULT_DB_VERSION);
    let isGivenUp = false;
    request.onupgradeneeded = () => {
      if (request.transaction) abortWhenLeft(request.transaction, events);
      addMissingStores(request);
    };
    request.onblocked = () => {
      isGivenUp = true;
      blockedNames.add(name);
      reject(offlineError('OFFLINE_SCHEMA_BLOCKED'));
    };
    request.onerror = () => {
      blockedNames.delete(name);
      const isNewer = request.error?.name === 'VersionError';
      reject(isNewer ? offlineError('OFFLINE_SCHEMA_BLOCKED', request.error) : request.error);
    };
    request.onsuccess = () => {
      blockedNames.delete(name);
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
