import { isDuplicateKey, isLostByBrowser, offlineError } from '../offlineError.ts';
import type { VaultKind, VaultRecord, VaultSession } from '../offlineTypes.ts';
import { createRecordSizes, type RecordSizes } from './createRecordSizes.ts';
import type { RecordChanges, VaultAccess } from './createVaultAccess.ts';
import type { VaultDatabase, VaultTransaction } from './createVaultDatabase.ts';
import { idOfKey, kindOfKey, recordKey, sealRecord } from './sealRecord.ts';

export type RecordWrite = RecordPut | RecordDeletion;

interface RecordPut {
  readonly kind: VaultKind;
  readonly id: string;
  /** The revision that this write is based on; 0 for a new record. */
  readonly basedOn: number;
  readonly sequence?: number;
  readonly value: object;
}

interface RecordDeletion {
  readonly kind: VaultKind;
  readonly id: string;
  /** Only deletes this revision; any if absent. */
  readonly basedOn?: number;
  readonly value?: undefined;
}

type WriteTransaction = VaultTransaction<['records', 'meta', 'leases']>;

export interface WriteTerms {
  /** Runs in the same transaction as the write. Throwing rolls back both. */
  readonly guard?: ((transaction: WriteTransaction) => Promise<void>) | undefined;
  /** Records that the write depends on: it fails if one of them has changed. */
  readonly unchanged?: readonly {
    readonly kind: VaultKind;
    readonly id: string;
    readonly revision: number;
  }[];
  /** Whether relaxed durability is enough, because the data can be recovered after a crash. */
  readonly isRepeatable?: boolean;
  /** Checks the sizes of the encrypted records; throws if they don't fit. */
  readonly checkSpace?: (records: readonly VaultRecord[]) => Promise<void>;
}

/** Notified of changes to the records of one kind. */
export interface RecordListener {
  readonly kind: VaultKind;
  /** This window has written the record, or deleted it if `written` is absent. */
  readonly onWritten: (id: string, written?: { record: VaultRecord; value: unknown }) => void;
  /** Another window has, or may have, written or deleted the record. */
  readonly onForeignWrite: (id: string) => void;
  /** Another window has changed records, but it is unknown which. */
  readonly onDoubt: () => void;
  readonly onLock: () => void;
}

export interface VaultRecords {
  readonly read: (session: VaultSession, kind: VaultKind, id: string) => Promise<VaultRecord | undefined>;
  readonly readMany: (
    session: VaultSession,
    kind: VaultKind,
    ids: readonly string[],
  ) => Promise<(VaultRecord | undefined)[]>;
  /** All records of a kind, read in blocks. */
  readonly readBlocks: (
    session: VaultSession,
    kind: VaultKind,
    blockSize: number,
  ) => AsyncGenerator<VaultRecord[]>;
  /** The ids of all records of a kind, without reading the records. */
  readonly listIds: (session: VaultSession, kind: VaultKind) => Promise<string[]>;
  /**
   * Writes atomically. Throws "OFFLINE_LOCAL_CONFLICT" if a record isn't at the revision that the write is based
   * on: the caller then reads again and starts over.
   */
  readonly write: (
    session: VaultSession,
    writes: readonly RecordWrite[],
    terms?: WriteTerms,
  ) => Promise<VaultRecord[]>;
  readonly sizes: RecordSizes;
  readonly subscribe: (listener: RecordListener) => void;
}

/** The encrypted records of the open vault. Decrypted values are cached by `createRecordCache`. */
export function createVaultRecords(database: VaultDatabase, access: VaultAccess): VaultRecords {
  const listeners: RecordListener[] = [];
  const sizes = createRecordSizes();

  async function readMany(session: VaultSession, kind: VaultKind, ids: readonly string[]) {
    const records = await withoutLost(session, kind, () =>
      database.runVaultTransaction(['records'], 'readonly', (transaction) => {
        const store = transaction.objectStore('records');
        return Promise.all(ids.map((id) => store.get(recordKey(kind, session.userId, id))));
      }),
    );
    access.assertVaultKey(session);
    for (const record of records) if (record) sizes.learn(record.key, record.bytes);
    return records;
  }

  async function* readBlocks(session: VaultSession, kind: VaultKind, blockSize: number) {
    const markWhole = sizes.startLearning(kind);
    const all = rangeOfKind(session, kind);
    const startReading = (range: IDBKeyRange) => {
      const reading = withoutLost(session, kind, () =>
        database.runVaultTransaction(['records'], 'readonly', (transaction) =>
          transaction.objectStore('records').getAll(range, blockSize),
        ),
      );
      reading.catch(() => {}); // The `await` below throws the error, unless the caller has stopped reading.
      return reading;
    };
    let next: Promise<VaultRecord[]> | undefined = startReading(all);
    while (next) {
      const block: VaultRecord[] = await next;
      access.assertVaultKey(session);
      for (const { key, bytes } of block) sizes.learn(key, bytes);
      const last = block.at(-1);
      const isEnd = !last || block.length < blockSize;
      if (isEnd) markWhole();
      // Prefetches the next block while the caller processes this one.
      next = isEnd ? undefined : startReading(IDBKeyRange.bound(last.key, all.upper, true));
      if (last) yield block;
    }
  }

  /**
   * Runs a read. If the browser has lost packages, deletes their records and reads again: the next download
   * replaces them, while a lost record would keep its project unusable.
   */
  async function withoutLost<Result>(session: VaultSession, kind: VaultKind, read: () => Promise<Result>) {
    try {
      return await read();
    } catch (error) {
      if (kind !== 'package' || !isLostByBrowser(error)) throw error;
      for (const id of await listIds(session, kind)) await clearIfLost(session, kind, id);
      return await read();
    }
  }

  async function clearIfLost(session: VaultSession, kind: VaultKind, id: string): Promise<void> {
    try {
      await database.runVaultTransaction(['records'], 'readonly', (transaction) =>
        transaction.objectStore('records').get(recordKey(kind, session.userId, id)),
      );
    } catch (error) {
      if (!isLostByBrowser(error)) throw error;
      await write(session, [{ kind, id }]);
    }
  }

  async function listIds(session: VaultSession, kind: VaultKind) {
    const keys = await database.runVaultTransaction(['records'], 'readonly', (transaction) =>
      transaction.objectStore('records').getAllKeys(rangeOfKind(session, kind)),
    );
    access.assertVaultKey(session);
    return keys.map(idOfKey);
  }

  async function write(session: VaultSession, writes: readonly RecordWrite[], terms: WriteTerms = {}) {
    const sealed = await Promise.all(writes.map((each) => seal(session, each)));
    const records = sealed.flatMap(({ record }) => record ?? []);
    await terms.checkSpace?.(records);
    access.assertVaultKey(session);
    const changed: RecordChanges = sealed.map(({ key, record }) => [key, record?.bytes ?? 0]);
    let isTold = false;
    const storeAndTell = async (transaction: WriteTransaction) => {
      await store(session, sealed, terms, transaction);
      // Notifies the other windows before the commit, so that closing the tab can't prevent it. Their reads wait
      // for the commit.
      access.tellOtherWindows(session.userId, changed);
      isTold = true;
    };
    try {
      const durability = terms.isRepeatable ? 'relaxed' : 'strict';
      await database.runVaultTransaction(
        ['records', 'meta', 'leases'],
        'readwrite',
        storeAndTell,
        durability,
      );
    } catch (error) {
      if (isTold) access.tellOtherWindows(session.userId);
      throw error;
    }
    tellThisWindow(session, sealed, changed);
    return records;
  }

  async function store(
    session: VaultSession,
    sealed: readonly SealedWrite[],
    { guard, unchanged = [] }: WriteTerms,
    transaction: WriteTransaction,
  ): Promise<void> {
    access.assertVaultKey(session);
    const records = transaction.objectStore('records');
    const findConflict = () => {
      // Read all of these records again: the window that wrote one of them may have written the others, too.
      for (const { kind, id } of [...unchanged, ...sealed.map(({ write }) => write)]) {
        tellListeners(kind, (listener) => listener.onForeignWrite(id));
      }
      return offlineError('OFFLINE_LOCAL_CONFLICT');
    };
    const assertRevision = async (kind: VaultKind, id: string, revision: number | undefined) => {
      if (revision === undefined) return;
      const stored = await records.get(recordKey(kind, session.userId, id));
      if (stored?.revision !== revision) throw findConflict();
    };
    const put = async (record: VaultRecord, isNew: boolean) => {
      if (!isNew) return await records.put(record);
      // `add` fails if the record already exists.
      return await records.add(record).catch((error) => {
        throw isDuplicateKey(error) ? findConflict() : error;
      });
    };
    // Checks and writes run at the same time, since any failure rolls back the whole transaction.
    await Promise.all([
      guard?.(transaction),
      ...unchanged.map(({ kind, id, revision }) => assertRevision(kind, id, revision)),
      ...sealed.flatMap(({ key, write: { kind, id, basedOn }, record }) => [
        assertRevision(kind, id, basedOn || undefined),
        record ? put(record, basedOn === 0) : records.delete(key),
      ]),
    ]);
    access.assertVaultKey(session);
  }

  function tellThisWindow(
    session: VaultSession,
    sealed: readonly SealedWrite[],
    changed: RecordChanges,
  ): void {
    if (access.isCurrent(session)) {
      for (const [key, bytes] of changed) sizes.note(key, bytes);
      for (const { write, record } of sealed) {
        const written = record && { record, value: write.value };
        tellListeners(write.kind, (listener) => listener.onWritten(write.id, written));
      }
    }
    access.raiseChange();
  }

  function tellListeners(kind: string, tell: (listener: RecordListener) => void): void {
    for (const listener of listeners) if (listener.kind === kind) tell(listener);
  }

  access.subscribe({
    onLock: () => {
      sizes.forgetAll();
      for (const listener of listeners) listener.onLock();
    },
    onForeignChange: (changed) => {
      if (!changed) {
        sizes.forgetAll();
        for (const listener of listeners) listener.onDoubt();
        return;
      }
      for (const [key, bytes] of changed) {
        sizes.note(key, bytes);
        tellListeners(kindOfKey(key), (listener) => listener.onForeignWrite(idOfKey(key)));
      }
    },
  });

  return {
    read: async (session, kind, id) => (await readMany(session, kind, [id]))[0],
    readMany,
    readBlocks,
    listIds,
    write,
    sizes,
    subscribe: (listener) => listeners.push(listener),
  };
}

interface SealedWrite {
  readonly write: RecordWrite;
  readonly key: string;
  /** Undefined for a deletion. */
  readonly record?: VaultRecord;
}

async function seal(session: VaultSession, write: RecordWrite): Promise<SealedWrite> {
  const { kind, id } = write;
  const { userId } = session;
  const key = recordKey(kind, userId, id);
  if (write.value === undefined) return { write, key };
  const { basedOn, sequence = 0, value } = write;
  const header = { key, userId, kind, revision: basedOn + 1, sequence };
  return { write, key, record: await sealRecord(session, header, value) };
}

function rangeOfKind({ userId }: VaultSession, kind: VaultKind): IDBKeyRange {
  const start = recordKey(kind, userId, '');
  return IDBKeyRange.bound(start, `${start}\uffff`);
}
