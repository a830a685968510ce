import type { VaultKind, VaultRecord, VaultSession } from '../offlineTypes.ts';
import type { VaultAccess } from './createVaultAccess.ts';
import type { VaultRecords } from './createVaultRecords.ts';
import { deepFreeze } from './deepFreeze.ts';
import { idOfKey, openRecordValue } from './sealRecord.ts';

export interface CachedRecord<Value> {
  readonly revision: number;
  readonly sequence: number;
  readonly iv: string;
  /** Absent if the record can't be read. */
  readonly value?: Value;
  readonly damage?: unknown;
}

export interface RecordCache<Value> {
  /** All records by id, as currently stored. */
  readonly readAll: (session: VaultSession) => Promise<ReadonlyMap<string, CachedRecord<Value>>>;
  readonly read: (session: VaultSession, id: string) => Promise<CachedRecord<Value> | undefined>;
  /** The error of an unreadable record; undefined if all records are readable. */
  readonly findDamage: () => unknown;
  /** Makes the next `readAll` list the keys again: a message about another window's records may be in flight. */
  readonly relist: () => void;
}

interface Dependencies<Value> {
  readonly access: VaultAccess;
  readonly records: VaultRecords;
  readonly kind: VaultKind;
  /** Validates a decrypted value. The result is frozen and shared by all callers. */
  readonly parse: (value: unknown) => Value;
  /** How many records are read and decrypted together. */
  readonly blockSize: number;
  /** Whether windows can notify each other of their writes. If not, every read checks the stored records. */
  readonly hasNotices: boolean;
  /** Called with each new value; undefined if the record was deleted or can't be read. */
  readonly onChange?: (id: string, value: Value | undefined) => void;
  readonly onForget?: () => void;
}

/**
 * An in-memory cache of all values of one record kind. After the first read, a record is only decrypted again if
 * another window has changed it: this window knows its own writes, and other windows announce theirs.
 */
export function createRecordCache<Value>({
  access,
  records,
  kind,
  parse,
  blockSize,
  hasNotices,
  onChange,
  onForget,
}: Dependencies<Value>): RecordCache<Value> {
  const shelvedById = new Map<string, CachedRecord<Value>>();
  const damageById = new Map<string, unknown>();
  // Logical clock of reads and changes: a read never overwrites a change made after the read has begun. A record
  // that another window may have changed is in doubt until it has been read again.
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

  async function open(session: VaultSession, record: VaultRecord): Promise<CachedRecord<Value>> {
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

  /** Applies the result of a read, unless the record has changed since the read began. */
  function settle(id: string, shelved: CachedRecord<Value> | undefined, start: number): void {
    if ((doubtedAt.get(id) ?? 0) < start) doubtedAt.delete(id);
    if ((changedAt.get(id) ?? 0) < start) put(id, shelved);
  }

  function put(id: string, shelved: CachedRecord<Value> | undefined): void {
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
      const value = deepFreeze(written.value) as Value; // Safe: all writes of this kind pass a `Value`.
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
