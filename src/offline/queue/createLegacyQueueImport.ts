import { z } from 'zod';
import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { parseOperationWire } from '../../core/contracts/operations.ts';
import { isOfflineError, offlineError } from '../offlineError.ts';
import type { OfflineClock, OfflineWindow, QueueOperations, VaultSession } from '../offlineTypes.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { Enqueuing } from './createEnqueuing.ts';
import type { OperationQueue } from './createOperationQueue.ts';

const KEY_PREFIX = 'nrv.work.queue.';

const LegacyItem = lazySchema(() =>
  z.looseObject({ operationId: z.string(), kvzId: z.string(), version: z.number() }),
);
const LegacyQueue = lazySchema(() => z.object({ userId: z.string(), value: z.array(z.unknown()) }));

interface Dependencies {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly enqueuing: Enqueuing;
  readonly tabStorage: OfflineWindow['tabStorage'];
  readonly clock: OfflineClock;
}

/** Imports unsent checklist items that older builds kept in `sessionStorage`. */
export function createLegacyQueueImport({
  access,
  queue,
  enqueuing,
  tabStorage,
  clock,
}: Dependencies): Pick<QueueOperations, 'migrateLegacyQueues' | 'migrateLegacyQueuesOnce'> {
  let running: Promise<number> | undefined;

  async function migrateLegacyQueues(): Promise<number> {
    const session = access.requireVault();
    let count = 0;
    for (const key of listKeys(tabStorage)) count += await takeOver(session, key);
    return count;
  }

  /** An item that can't be queued stays in `sessionStorage`, and blocks neither the other items nor the user. */
  async function takeOver(session: VaultSession, key: string): Promise<number> {
    const legacy = readLegacyQueue(tabStorage, key);
    if (legacy?.userId !== session.userId) return 0;
    let count = 0;
    let isWhole = true;
    for (const item of legacy.value) {
      try {
        count += await takeOverItem(session, key.slice(KEY_PREFIX.length), item);
      } catch (error) {
        if (isOfflineError(error, 'OFFLINE_LOCKED')) throw error;
        isWhole = false;
      }
    }
    if (isWhole) tabStorage.removeItem(key);
    return count;
  }

  /** Returns the number of operations queued: 0 if an earlier attempt has already imported the item. */
  async function takeOverItem(session: VaultSession, projectId: string, stored: unknown): Promise<number> {
    const item = LegacyItem.parse(stored);
    const { operationId, kvzId, version } = item;
    const known = (await queue.list(session)).find(({ wire }) => wire.operationId === operationId);
    if (known && canonicalJson(known.wire.payload) !== canonicalJson(item)) {
      throw offlineError('OFFLINE_LEGACY_INVALID');
    }
    if (known) return 0;
    const wire = parseOperationWire({
      schemaVersion: 1,
      operationId,
      userId: session.userId,
      projectId,
      objectId: kvzId,
      objectType: 'Kvz',
      operationType: 'LEGACY_KVZ_CHECKLIST',
      baseVersion: version,
      payload: item,
      createdAt: new Date(clock.now()).toISOString(),
    });
    await enqueuing.enqueueBuilt(session, () => ({ wire, effects: [] }));
    return 1;
  }

  return {
    migrateLegacyQueues,
    migrateLegacyQueuesOnce: () => {
      running ??= migrateLegacyQueues().finally(() => {
        running = undefined;
      });
      return running;
    },
  };
}

function listKeys(storage: OfflineWindow['tabStorage']): string[] {
  try {
    const keys = Array.from({ length: storage.length }, (_, position) => storage.key(position) ?? '');
    return keys.filter((key) => key.startsWith(KEY_PREFIX));
  } catch {
    return []; // Nothing can be imported from blocked storage.
  }
}

/** Returns undefined if the entry isn't a queue. Its items are validated one by one when they are imported. */
function readLegacyQueue(storage: OfflineWindow['tabStorage'], key: string) {
  try {
    return LegacyQueue.parse(JSON.parse(storage.getItem(key) ?? ''));
  } catch {
    return undefined;
  }
}
