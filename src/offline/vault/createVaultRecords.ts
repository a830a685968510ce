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
  /** The revision that this write builds on; 0 for a new record. */
  readonly basedOn: number;
  readonly sequence?: number;
  readonly value: object;
}

interface RecordDeletion {
  readonly kind: VaultKind;
  readonly id: string;
  /** Only this revision goes; any when absent. */
  readonly basedOn?: number;
  readonly value?: undefined;
}

type WriteTransaction = VaultTransaction<['records', 'meta', 'leases']>;

export interface WriteTerms {
  /** Runs in the same transaction before anything is written; throwing stops the write. */
  readonly guard?: ((transaction: WriteTransaction) => Promise<void>) | undefined;
  /** Records that the write builds on without changing them. */
  readonly unchanged?: readonly {
    readonly kind: VaultKind;
    readonly id: string;
    readonly revision: number;
  }[];
  /** For what can be found out again: nobody waits until it has reached the disk. */
  readonly isRepeatable?: boolean;
  /** Judges the new sizes once they are known. */
  readonly checkSpace?: (records: readonly VaultRecord[]) => Promise<void>;
}

/** Hears what becomes of the records of one kind. */
export interface RecordListener {
  readonly kind: VaultKind;
  /** This window wrote the record, or deleted it. */
  readonly onWritten: (id: string, written?: { record: VaultRecord; value: unknown }) => void;
  /** Another window wrote or deleted it. */
  readonly onForeignWrite: (id: string) => void;
  /** Another window wrote something, and nobody knows what. */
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
  /** All records of a kind, so many at a time. */
  readonly readBlocks: (
    session: VaultSession,
    kind: VaultKind,
    blockSize: number,
  ) => AsyncGenerator<VaultRecord[]>;
  /** The ids of a kind, without reading the records. */
  readonly listIds: (session: VaultSession, kind: VaultKind) => Promise<string[]>;
  /**
   * Writes all or none. "OFFLINE_LOCAL_CONFLICT" when a record isn't the one that the write builds on: then the
   * caller reads again and decides anew.
   */
  readonly write: (
    session: VaultSession,
    writes: readonly RecordWrite[],
    terms?: WriteTerms,
  ) => Promise<VaultRecord[]>;
  readonly sizes: RecordSizes;
  readonly subscribe: (listener: RecordListener) => void;
}

/** The encrypted records of the open vault. Their values are kept by those who need them: `createRecordShelf`. */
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
      reading.catch(() => {}); // Whoever waits for the block learns of it; perhaps nobody does any more.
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
      // The next block is read while this one is being worked on.
      next = isEnd ? undefined : startReading(IDBKeyRange.bound(last.key, all.upper, true));
      if (last) yield block;
    }
  }

  /** A package that the browser has lost makes room for the server's; else nobody could work at the project any more. */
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
      // Before the end, so that no closing tab can keep it to itself. Who reads now waits for this transaction.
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
      // Whoever wrote one of them may have written them all.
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
      // Adding fails by itself when there is such a record.
      return await records.add(record).catch((error) => {
        throw isDuplicateKey(error) ? findConflict() : error;
      });
    };
    // Checked and written in one go: what turns out to be wrong takes the whole transaction back.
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
  /** None for a deletion. */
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

/** All keys that begin with the kind and the user. */
function rangeOfKind({ userId }: VaultSession, kind: VaultKind): IDBKeyRange {
  const start = recordKey(kind, userId, '');
  return IDBKeyRange.bound(start, `${start}\uffff`);
}
