import { z } from 'zod';
import { canonicalJson } from '../core/contracts/canonicalJson.ts';
import type { OperationPayload } from '../core/contracts/operations.ts';
import { parseOperationWire } from '../core/contracts/operations.ts';
import type { OperationQueue } from './createOperationQueue.ts';
import type { QueueEntry } from './createQueueEntry.ts';
import type { VaultAccess } from './createVaultAccess.ts';
import { isOfflineError, offlineError } from './offlineError.ts';
import type { OfflineClock, OfflineWindow, QueueOperations, VaultSession } from './offlineTypes.ts';

const KEY_PREFIX = 'nrv.work.queue.';

const LegacyQueue = z.object({
  userId: z.string(),
  value: z.array(z.object({ operationId: z.string(), kvzId: z.string(), version: z.number() }).loose()),
});

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly entry: QueueEntry;
  readonly tabStorage: OfflineWindow['tabStorage'];
  readonly clock: OfflineClock;
}

/** Takes over the ticked items that older builds kept unsent in the tab. */
export function createLegacyQueueImport({
  access,
  queue,
  entry,
  tabStorage,
  clock,
}: Surroundings): Pick<QueueOperations, 'migrateLegacyQueues' | 'migrateLegacyQueuesOnce'> {
  let running: Promise<number> | undefined;

  async function migrateLegacyQueues(): Promise<number> {
    const session = access.requireVault();
    let count = 0;
    for (const key of listKeys(tabStorage)) {
      try {
        count += await takeOver(session, key);
      } catch (error) {
        // An entry that can't be read stays where it is and must not keep the user from the others, or from his work.
        if (isOfflineError(error, 'OFFLINE_LOCKED')) throw error;
      }
    }
    return count;
  }

  async function takeOver(session: VaultSession, key: string): Promise<number> {
    const { userId, value: items } = LegacyQueue.parse(JSON.parse(tabStorage.getItem(key) ?? ''));
    if (userId !== session.userId) return 0;
    const queued = new Map(
      (await queue.list(session)).map(({ wire }) => [wire.operationId, wire.payload] as const),
    );
    let count = 0;
    for (const item of items) {
      const known = queued.get(item.operationId);
      if (known && canonicalJson(known) !== canonicalJson(item)) throw offlineError('OFFLINE_LEGACY_INVALID');
      if (known) continue;
      const wire = parseOperationWire({
        schemaVersion: 1,
        operationId: item.operationId,
        userId,
        projectId: key.slice(KEY_PREFIX.length),
        objectId: item.kvzId,
        objectType: 'Kvz',
        operationType: 'LEGACY_KVZ_CHECKLIST',
        baseVersion: item.version,
        payload: item as OperationPayload<'LEGACY_KVZ_CHECKLIST'>,
        createdAt: new Date(clock.now()).toISOString(),
        dependsOn: [],
      });
      await entry.enqueueBuilt(session, () => ({ wire, effects: [] }));
      count += 1;
    }
    tabStorage.removeItem(key);
    return count;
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
  return Array.from({ length: storage.length }, (_, index) => storage.key(index) ?? '').filter((key) =>
    key.startsWith(KEY_PREFIX),
  );
}
