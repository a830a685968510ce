import type { VaultKind, VaultRecord, VaultSession } from '../offlineTypes.ts';
import type { VaultAccess } from './createVaultAccess.ts';
import type { VaultRecords } from './createVaultRecords.ts';
import { deepFreeze } from './deepFreeze.ts';
import { idOfKey, openRecordValue } from './sealRecord.ts';

export interface Shelved<Value> {
  readonly revision: number;
  readonly sequence: number;
  readonly iv: string;
  /** Absent when the record can't be read. */
  readonly value?: Value;
  readonly damage?: unknown;
}

export interface RecordShelf<Value> {
  /** All records by id, as they are stored now. */
  readonly readAll: (session: VaultSession) => Promise<ReadonlyMap<string, Shelved<Value>>>;
  readonly read: (session: VaultSession, id: string) => Promise<Shelved<Value> | undefined>;
  /** Why some record can't be read; none when all can. */
  readonly findDamage: () => unknown;
  /** Another window added records that no notice has told of yet: the next reading lists the keys. */
  readonly relist: () => void;
}

interface Surroundings<Value> {
  readonly access: VaultAccess;
  readonly records: VaultRecords;
  readonly kind: VaultKind;
  /** Checks a value read from the store; the result is frozen and handed to everybody. */
  readonly parse: (value: unknown) => Value;
  /** How many records are read and decrypted together. */
  readonly blockSize: number;
  /** False where no other window tells what it writes: then every reading looks at all records. */
  readonly hasNotices: boolean;
  /** Tells each new value; none for a record that is gone or can't be read. */
  readonly onChange?: (id: string, value: Value | undefined) => void;
  readonly onForget?: () => void;
}

/**
 * The values of one kind of record, kept in memory. A reading decrypts only what is new: records that this window wrote
 * are known already, and other windows tell which ones they touched.
 */
export function createRecordShelf<Value>({
  access,
  records,
  kind,
  parse,
  blockSize,
  hasNotices,
  onChange,
  onForget,
}: Surroundings<Value>): RecordShelf<Value> {
  const shelvedById = new Map<string, Shelved<Value>>();
  const damageById = new Map<string, unknown>();
  // Readings and changes are numbered in one row: what a reading brings never undoes a change that came after it began.
  let step = 0;
  const changedAt = new Map<string, number>();
  const doubtedAt = new Map<string, number>();
  let allReadAt = 0;
  let allDoubtedAt = 0;
  let listedAt = 0;
  let relistAt = 0;
  let refreshing: Promise<void> | undefined;

  async function readAll(session: VaultSession) {
    if (!hasNotices) allDoubtedAt = ++step;
    while (!isWhole() || listedAt <= relistAt || doubtedAt.size > 0) {
      refreshing ??= startRefresh(session);
      await refreshing;
      access.assertVaultKey(session);
    }
    return shelvedById;
  }

  async function read(session: VaultSession, id: string) {
    const isRead = isWhole() || (changedAt.get(id) ?? 0) > allDoubtedAt;
    if (!hasNotices || !isRead || doubtedAt.has(id)) await refreshSome(session, [id]);
    return shelvedById.get(id);
  }

  function isWhole(): boolean {
    return allReadAt > allDoubtedAt;
  }

  function startRefresh(session: VaultSession): Promise<void> {
    const refresh = (isWhole() ? refreshDoubted(session) : refreshAll(session)).finally(() => {
      if (refreshing === refresh) refreshing = undefined;
    });
    return refresh;
  }

  async function refreshAll(session: VaultSession): Promise<void> {
    const start = ++step;
    const missing = new Set(shelvedById.keys());
    for await (const block of records.readBlocks(session, kind, blockSize)) {
      const ids = block.map(({ key }) => idOfKey(key));
      await takeIn(session, start, ids, block);
      for (const id of ids) missing.delete(id);
    }
    for (const id of missing) settle(id, undefined, start);
    allReadAt = start;
    listedAt = start;
  }

  async function refreshDoubted(session: VaultSession): Promise<void> {
    if (listedAt <= relistAt) {
      const start = ++step;
      const stored = new Set(await records.listIds(session, kind));
      for (const id of new Set([...stored, ...shelvedById.keys()])) {
        if (stored.has(id) !== shelvedById.has(id)) doubt(id);
      }
      listedAt = start;
    }
    await refreshSome(session, [...doubtedAt.keys()]);
  }

  async function refreshSome(session: VaultSession, ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return;
    const start = ++step;
    await takeIn(session, start, ids, await records.readMany(session, kind, ids));
  }

  async function takeIn(
    session: VaultSession,
    start: number,
    ids: readonly string[],
    stored: readonly (VaultRecord | undefined)[],
  ): Promise<void> {
    const opened = await Promise.all(stored.map((record) => record && open(session, record)));
    access.assertVaultKey(session);
    ids.forEach((id, index) => {
      settle(id, opened[index], start);
    });
  }

  async function open(session: VaultSession, record: VaultRecord): Promise<Shelved<Value>> {
    const { revision, sequence, iv } = record;
    const known = shelvedById.get(idOfKey(record.key));
    if (known?.iv === iv && known.revision === revision) return known;
    try {
      const value = deepFreeze(parse(await openRecordValue(session, record)));
      return { revision, sequence, iv, value };
    } catch (damage) {
      return { revision, sequence, iv, damage };
    }
  }

  /** Takes the result of a reading, unless the record has changed since it began. */
  function settle(id: string, shelved: Shelved<Value> | undefined, start: number): void {
    if ((doubtedAt.get(id) ?? 0) < start) doubtedAt.delete(id);
    if ((changedAt.get(id) ?? 0) < start) put(id, shelved);
  }

  function put(id: string, shelved: Shelved<Value> | undefined): void {
    changedAt.set(id, ++step);
    if (shelved === shelvedById.get(id)) return;
    if (shelved) shelvedById.set(id, shelved);
    else shelvedById.delete(id);
    if (shelved && 'damage' in shelved) damageById.set(id, shelved.damage);
    else damageById.delete(id);
    onChange?.(id, shelved?.value);
  }

  function doubt(id: string): void {
    doubtedAt.set(id, ++step);
  }

  records.subscribe({
    kind,
    onWritten: (id, written) => {
      if (!written) {
        put(id, undefined);
        return;
      }
      const { revision, sequence, iv } = written.record;
      const value = deepFreeze(written.value) as Value; // Only the owner of this kind writes it.
      put(id, { revision, sequence, iv, value });
    },
    onForeignWrite: doubt,
    onDoubt: () => {
      allDoubtedAt = ++step;
    },
    onLock: () => {
      shelvedById.clear();
      damageById.clear();
      changedAt.clear();
      doubtedAt.clear();
      allDoubtedAt = ++step;
      refreshing = undefined;
      onForget?.();
    },
  });

  return {
    readAll,
    read,
    findDamage: () => damageById.values().next().value,
    relist: () => {
      relistAt = ++step;
    },
  };
}
