import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import { type OperationWire, parseOperationWire } from '../../core/contracts/operations.ts';
import { createMutex } from '../createMutex.ts';
import { offlineError } from '../offlineError.ts';
import type {
  BegunEntry,
  OperationEffect,
  PhotoAttachment,
  QueuedOperation,
  QueueOperations,
  StoredPackage,
  VaultRecord,
  VaultSession,
} from '../offlineTypes.ts';
import { type PhotoStorage, photoDeletions } from '../vault/createPhotoStorage.ts';
import type { CachedRecord, RecordCache } from '../vault/createRecordCache.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { VaultBudget } from '../vault/createVaultBudget.ts';
import type { VaultDatabase } from '../vault/createVaultDatabase.ts';
import type { RecordWrite, VaultRecords, WriteTerms } from '../vault/createVaultRecords.ts';
import { retryConflicts } from '../vault/retryConflicts.ts';
import { isPhotoKind } from '../vault/sealRecord.ts';
import { QUEUE_LIMIT } from '../vault/vaultSpace.ts';
import type { OperationChange, OperationQueue } from './createOperationQueue.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { findCableWork } from './findCableWork.ts';
import { findSplice } from './findSplice.ts';

const ENQUEUE_TRIES = 20;
const REPLACED = { syncStatus: 'REJECTED', lastError: 'OFFLINE_REPLACED', retryCount: 0 } as const;

interface NewOperation extends BegunEntry {
  readonly wire: OperationWire;
  readonly effects: readonly OperationEffect[];
  readonly seen?: QueuedOperation['seen'];
  readonly shownVersion?: number;
  /** Refused operations that the new one replaces, with those that depend on them. */
  readonly replaced?: readonly QueuedOperation[];
  readonly attachment?: PhotoAttachment | undefined;
}

export interface Enqueuing extends Pick<QueueOperations, 'enqueueOperation'> {
  /**
   * Builds an operation from the current queue and adds it. Builds it again if anything else has been queued in the
   * meantime. Returns undefined if there is nothing to queue.
   */
  readonly enqueueBuilt: (
    session: VaultSession,
    build: (index: QueueIndex) => NewOperation | undefined,
  ) => Promise<QueuedOperation | undefined>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly database: VaultDatabase;
  readonly records: VaultRecords;
  readonly operations: RecordCache<QueuedOperation>;
  readonly packages: RecordCache<StoredPackage>;
  readonly index: QueueIndex;
  readonly queue: OperationQueue;
  readonly budget: VaultBudget;
  readonly photos: PhotoStorage;
  readonly events: EventTarget;
}

/** The only way to add to the queue: sequence number, operation and images are written atomically. */
export function createEnqueuing(dependencies: Dependencies): Enqueuing {
  const { access, database, records, operations, packages, index, queue, budget, photos, events } =
    dependencies;
  // Serialized, so that operations of the same window never compete for a sequence number.
  const runExclusive = createMutex();
  // The last sequence number assigned. The in-memory queue contains every operation up to it.
  let lastSequence: number | undefined;
  access.subscribe({
    onLock: () => {
      lastSequence = undefined;
    },
  });

  async function enqueueBuilt(
    session: VaultSession,
    build: (index: QueueIndex) => NewOperation | undefined,
  ): Promise<QueuedOperation | undefined> {
    photos.keepStorage();
    return await runExclusive(() => retryConflicts(() => tryToEnqueue(session, build), ENQUEUE_TRIES));
  }

  async function tryToEnqueue(
    session: VaultSession,
    build: (index: QueueIndex) => NewOperation | undefined,
  ): Promise<QueuedOperation | undefined> {
    const isRemembered = lastSequence !== undefined;
    const sequence = lastSequence ?? (await readSequence(session));
    const stored = await queue.readAll(session);
    lastSequence = sequence;
    const built = build(index);
    if (!built && isRemembered) {
      // The in-memory queue may be stale, with another window's message still in flight. Read again.
      lastSequence = undefined;
      return await tryToEnqueue(session, build);
    }
    if (!built) return undefined;
    const known = index.get(built.wire.operationId);
    if (known) return assertSame(known, built.wire);
    const waitedFor = findWaitedFor(stored, built.wire);
    // A corrupt package counts as missing and doesn't block the operation.
    const shown = (await packages.read(session, built.wire.projectId))?.value;
    assertAccepted(built, shown);
    const replacement = await endReplaced(session, built.replaced ?? []);
    const { wire, begunWith } = built;
    const about = {
      splice: findSplice(wire, shown) ?? findSplice(wire, begunWith),
      cable: findCableWork(wire, shown) ?? findCableWork(wire, begunWith),
    };
    return await add(session, { ...built, ...about, replacement }, sequence, waitedFor);
  }

  async function endReplaced(
    session: VaultSession,
    replaced: readonly QueuedOperation[],
  ): Promise<readonly RecordWrite[]> {
    const changes = replaced.map((operation): OperationChange => {
      // Leaves an operation unchanged that was discarded or retried in the meantime. The check below then throws,
      // so that enqueuing starts over.
      const change = (current: QueuedOperation) => (current === operation ? REPLACED : undefined);
      return { id: operation.wire.operationId, change };
    });
    const ends = await queue.prepareChange(session, changes);
    if (ends.length < replaced.length) throw offlineError('OFFLINE_LOCAL_CONFLICT');
    const photos = replaced.filter(({ wire }) => wire.operationType === 'PHOTO_UPLOAD');
    return [...ends, ...photos.flatMap(({ wire }) => photoDeletions(wire.operationId))];
  }

  async function readSequence(session: VaultSession): Promise<number> {
    const entry = await database.runVaultTransaction(['meta'], 'readonly', (transaction) =>
      transaction.objectStore('meta').get(sequenceEntry(session)),
    );
    access.assertVaultKey(session);
    // Relist after reading the number, so that the in-memory queue contains every operation up to it.
    operations.relist();
    const sequence = entry ? (entry.sequence ?? -1) : 0;
    if (!Number.isSafeInteger(sequence + 1) || sequence < 0) throw offlineError('OFFLINE_CORRUPT');
    return sequence;
  }

  function assertAccepted({ wire, attachment }: NewOperation, stored: StoredPackage | undefined): void {
    if (wire.operationType !== 'LEGACY_KVZ_CHECKLIST') {
      if (stored?.deleted) throw offlineError('PROJECT_DELETED');
      if (stored?.revoked) throw offlineError('OFFLINE_ACCESS_REVOKED');
    }
    const isPhoto = wire.operationType === 'PHOTO_UPLOAD';
    if (isPhoto && !attachment) throw offlineError('PHOTO_LOCAL_MISSING');
    if (!isPhoto && attachment) throw offlineError('PHOTO_METADATA_INVALID');
    if (index.count() >= QUEUE_LIMIT) throw offlineError('OFFLINE_QUEUE_FULL');
  }

  async function add(
    session: VaultSession,
    built: NewOperation &
      Pick<QueuedOperation, 'splice' | 'cable'> & { readonly replacement: readonly RecordWrite[] },
    sequence: number,
    unchanged: WriteTerms['unchanged'],
  ): Promise<QueuedOperation> {
    const { wire, effects, seen, shownVersion, replacement, attachment, splice, cable } = built;
    const next = sequence + 1;
    // An image that moves here from the replaced operation needs no additional space.
    const isMove = replacement.some(({ kind }) => isPhotoKind(kind));
    const operation: QueuedOperation = {
      wire,
      localSequence: next,
      syncStatus: 'PENDING',
      lastError: null,
      retryCount: 0,
      nextRetryAt: 0,
      effects,
      ...(seen && { seen }),
      ...(shownVersion !== undefined && { shownVersion }),
      ...(splice && { splice }),
      ...(cable && { cable }),
    };
    const asNew = { id: wire.operationId, basedOn: 0, sequence: next };
    const images: RecordWrite[] = attachment
      ? [
          { ...asNew, kind: 'photo', value: { data: attachment.data } },
          { ...asNew, kind: 'photoThumb', value: { data: attachment.thumb } },
        ]
      : [];
    const entry = { ...asNew, kind: 'operation', value: operation } as const;
    await records.write(session, [entry, ...images, ...replacement], {
      checkSpace: (sealed) =>
        assertSpace(session, isMove ? sealed.filter(({ kind }) => !isPhotoKind(kind)) : sealed),
      guard: async (transaction) => {
        const meta = transaction.objectStore('meta');
        const id = sequenceEntry(session);
        const [stored] = await Promise.all([meta.get(id), meta.put({ id, sequence: next })]);
        if ((stored?.sequence ?? 0) === sequence) return;
        lastSequence = undefined;
        throw offlineError('OFFLINE_LOCAL_CONFLICT');
      },
      unchanged,
    });
    if (access.isCurrent(session)) lastSequence = next;
    events.dispatchEvent(new Event('nrv:offline-queue-updated'));
    return operation;
  }

  async function assertSpace(session: VaultSession, sealed: readonly VaultRecord[]): Promise<void> {
    await budget.assertRoom(session, sealed);
    const images = sealed.filter(({ kind }) => isPhotoKind(kind));
    if (images.length === 0) return;
    const { canStore } = await photos.checkPhotoBudget({
      appPhotoBytes: await budget.countPhotoBytes(session),
      requiredBytes: images.reduce((sum, { bytes }) => sum + bytes, 0),
    });
    if (!canStore) throw offlineError('OFFLINE_QUOTA');
  }

  return {
    enqueueBuilt,
    enqueueOperation: async (record, effects = [], attachment, begunWith) => {
      const wire = parseOperationWire(record);
      const session = access.requireVault();
      if (wire.userId !== session.userId) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
      const queued = await enqueueBuilt(session, () => ({
        wire,
        effects: [...effects],
        attachment,
        begunWith,
      }));
      if (!queued) throw offlineError('OFFLINE_WRITE_FAILED');
      return queued;
    },
  };
}

/**
 * Dependencies that must not change during the write: if another window discards one of them at that moment, the
 * new operation would wait forever, and no screen would show it.
 */
function findWaitedFor(
  stored: ReadonlyMap<string, CachedRecord<QueuedOperation>>,
  { dependsOn }: OperationWire,
): NonNullable<WriteTerms['unchanged']> {
  return dependsOn.flatMap((id) => {
    const { value, revision = 0 } = stored.get(id) ?? {};
    const isUndelivered = value && value.syncStatus !== 'SYNCED';
    return isUndelivered ? [{ kind: 'operation' as const, id, revision }] : [];
  });
}

/** Queueing the same operation again is a no-op. Different content under the same id is an error. */
function assertSame(known: QueuedOperation, wire: OperationWire): QueuedOperation {
  if (canonicalJson(known.wire) !== canonicalJson(wire)) throw offlineError('OFFLINE_OPERATION_MISMATCH');
  return known;
}

/** Key of the `meta` entry with the last sequence number assigned to an operation of the user. */
export function sequenceEntry({ userId }: VaultSession): string {
  return `seq:${userId}`;
}
