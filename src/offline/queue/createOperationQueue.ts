import { offlineError } from '../offlineError.ts';
import type {
  OfflineClock,
  OperationPatch,
  QueuedOperation,
  QueueOperations,
  ServerResult,
  StoredPackage,
  VaultSession,
} from '../offlineTypes.ts';
import type { SyncLease } from '../sync/createSyncLease.ts';
import { isPhotoDeliveryConfirmed } from '../sync/photoDelivery.ts';
import { photoDeletions } from '../vault/createPhotoStorage.ts';
import type { CachedRecord, RecordCache } from '../vault/createRecordCache.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { RecordWrite, VaultRecords } from '../vault/createVaultRecords.ts';
import { retryConflicts } from '../vault/retryConflicts.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { isAged, selectRemovable } from './selectRemovable.ts';

/**
 * `change` computes a patch from the operation as stored at the time of the write. Undefined leaves it unchanged.
 */
export interface OperationChange {
  readonly id: string;
  readonly change: (operation: QueuedOperation) => OperationPatch | undefined;
}

export interface ChangeTerms {
  /** Checked and renewed in the same transaction. */
  readonly lease?: SyncLease | undefined;
  /** Written in the same transaction. */
  readonly further?: readonly RecordWrite[];
  /** Whether the write may use relaxed durability, because the server can provide the data again. */
  readonly isRepeatable?: boolean;
}

export interface OperationQueue
  extends Pick<
    QueueOperations,
    'listOperations' | 'patchOperation' | 'patchOperations' | 'purgeSyncedOperations' | 'confirmPhotoDelivery'
  > {
  readonly list: (session: VaultSession) => Promise<readonly QueuedOperation[]>;
  readonly readAll: (session: VaultSession) => Promise<ReadonlyMap<string, CachedRecord<QueuedOperation>>>;
  /**
   * Changes operations atomically. Returns the changed ids. Skips delivered operations, unless the patch confirms
   * their delivery again.
   */
  readonly change: (
    session: VaultSession,
    changes: readonly OperationChange[],
    terms?: ChangeTerms,
  ) => Promise<ReadonlySet<string>>;
  /** The writes of a change, for a transaction that also changes other records. */
  readonly prepareChange: (
    session: VaultSession,
    changes: readonly OperationChange[],
  ) => Promise<RecordWrite[]>;
  /** Removes delivered operations that are no longer needed; with `onlyAged`, only the old ones. */
  readonly purge: (session: VaultSession, onlyAged?: boolean) => Promise<number>;
  readonly confirmPhoto: (session: VaultSession, id: string, result: ServerResult) => Promise<void>;
  /**
   * Changes a delivered or discarded photo and deletes its image, atomically: no other photo may lack its image. On a
   * full disk, deletes the changed operations instead, which needs no space.
   */
  readonly endPhoto: (
    session: VaultSession,
    photoId: string,
    changes: readonly OperationChange[],
  ) => Promise<void>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly records: VaultRecords;
  readonly operations: RecordCache<QueuedOperation>;
  readonly packages: RecordCache<StoredPackage>;
  readonly index: QueueIndex;
  readonly clock: OfflineClock;
}

/** The user's operations on this device, ordered by `localSequence`, each with its delivery state. */
export function createOperationQueue(dependencies: Dependencies): OperationQueue {
  const { access, records, operations, packages, index, clock } = dependencies;

  async function list(session: VaultSession): Promise<readonly QueuedOperation[]> {
    await readAll(session);
    return index.list();
  }

  /** Throws if a single operation is unreadable, since decisions need the complete queue. */
  async function readAll(session: VaultSession): Promise<ReadonlyMap<string, CachedRecord<QueuedOperation>>> {
    const stored = await operations.readAll(session);
    const damage = operations.findDamage();
    if (damage !== undefined) throw damage;
    return stored;
  }

  async function change(
    session: VaultSession,
    changes: readonly OperationChange[],
    { lease, further = [], isRepeatable = false }: ChangeTerms = {},
  ): Promise<ReadonlySet<string>> {
    if (new Set(changes.map(({ id }) => id)).size < changes.length) {
      throw offlineError('OFFLINE_LOCAL_CONFLICT');
    }
    return await retryConflicts(async () => {
      const writes = await prepareChange(session, changes);
      if (writes.length > 0) {
        await records.write(session, [...writes, ...further], { guard: lease?.renewIn, isRepeatable });
      }
      return new Set(writes.map(({ id }) => id));
    });
  }

  async function prepareChange(
    session: VaultSession,
    changes: readonly OperationChange[],
  ): Promise<RecordWrite[]> {
    const stored = await readAll(session);
    return changes.flatMap(({ id, change: decide }): RecordWrite[] => {
      const { value: operation, revision = 0, sequence = 0 } = stored.get(id) ?? {};
      if (!operation) throw offlineError('OFFLINE_CORRUPT');
      const patch = decide(operation);
      if (!patch || (operation.syncStatus === 'SYNCED' && patch.syncStatus !== 'SYNCED')) return [];
      return [
        { kind: 'operation', id, basedOn: revision, sequence, value: merge(operation, withTime(patch)) },
      ];
    });
  }

  /** Defaults to the current time if the server doesn't say when it applied the operation. */
  function withTime(patch: OperationPatch): OperationPatch {
    if (patch.syncStatus !== 'SYNCED' || patch.serverResult?.appliedAt) return patch;
    const appliedAt = new Date(clock.now()).toISOString();
    return { ...patch, serverResult: { ...patch.serverResult, appliedAt } };
  }

  async function purge(session: VaultSession, onlyAged = false): Promise<number> {
    const queue = await list(session);
    const now = clock.now();
    const delivered = queue.filter(
      (operation) => operation.syncStatus === 'SYNCED' && (!onlyAged || isAged(operation, now)),
    );
    const stored: StoredPackage[] = [];
    for (const projectId of new Set(delivered.map(({ wire }) => wire.projectId))) {
      const found = (await packages.read(session, projectId))?.value;
      if (found) stored.push(found);
    }
    const removable = selectRemovable(queue, delivered, stored, now);
    if (removable.length === 0) return 0;
    await records.write(
      session,
      removable.map(({ wire }) => ({ kind: 'operation', id: wire.operationId })),
    );
    return removable.length;
  }

  async function confirmPhoto(session: VaultSession, id: string, serverResult: ServerResult): Promise<void> {
    if (!isPhotoDeliveryConfirmed(serverResult, id)) throw offlineError('PHOTO_DELIVERY_UNCONFIRMED');
    await endPhoto(session, id, [{ id, change: () => deliveredState(serverResult) }]);
  }

  async function endPhoto(
    session: VaultSession,
    photoId: string,
    changes: readonly OperationChange[],
  ): Promise<void> {
    const further = photoDeletions(photoId);
    if (await storeUnlessFull(() => change(session, changes, { further }))) return;
    await retryConflicts(async () => {
      const ended = (await prepareChange(session, changes)).map(({ value: _, ...deletion }) => deletion);
      await records.write(session, [...ended, ...further]);
    });
  }

  return {
    list,
    readAll,
    change,
    prepareChange,
    purge,
    confirmPhoto,
    endPhoto,
    listOperations: () => list(access.requireVault()),
    patchOperation: async (id, patch) => {
      await change(access.requireVault(), [{ id, change: () => patch }]);
    },
    patchOperations: async (patches) => {
      await change(
        access.requireVault(),
        patches.map(({ id, patch }) => ({ id, change: () => patch })),
      );
    },
    purgeSyncedOperations: () => purge(access.requireVault()),
    confirmPhotoDelivery: (id, result) => confirmPhoto(access.requireVault(), id, result),
  };
}

/** The state of a confirmed operation, whatever its previous state. */
export function deliveredState(serverResult: ServerResult): OperationPatch {
  return {
    syncStatus: 'SYNCED',
    lastError: null,
    serverResult,
    blockedByDeletion: undefined,
    awaitsRenewal: undefined,
  };
}

/** The operation as delivered, for a sync run that hasn't stored the confirmation yet. */
export function asDelivered(operation: QueuedOperation, serverResult: ServerResult): QueuedOperation {
  return merge(operation, deliveredState(serverResult));
}

/** Applies a patch. Members that are undefined in it are removed. */
function merge(operation: QueuedOperation, patch: OperationPatch): QueuedOperation {
  const members = Object.entries({ ...operation, ...patch });
  return Object.fromEntries(members.filter(([, value]) => value !== undefined)) as unknown as QueuedOperation;
}
