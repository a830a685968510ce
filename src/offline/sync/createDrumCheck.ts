import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';
import type { PackageRenewal } from '../packages/createPackageRenewal.ts';
import { findObjectsOf } from '../packages/findObjectsOf.ts';
import { findCableOfEnd } from '../packages/findStoredValues.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import { listChanged } from '../queue/listChanged.ts';
import type { RecordShelf } from '../vault/createRecordShelf.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { RunProgress } from './runProgress.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly packages: RecordShelf<StoredPackage>;
  readonly renewal: PackageRenewal;
}

/** True when some of the batch became conflicts, so that it has to be chosen anew. */
export type CheckDrums = (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<boolean>;

/**
 * A drum belongs to the whole cable, but only its ends have versions: the server would let the drum of the crew at one end
 * silently take the place of the other crew's. So whoever sets one looks first.
 */
export function createDrumCheck({ access, queue, packages, renewal }: Surroundings): CheckDrums {
  return async (run, batch) => {
    const { session, checkedIds } = run;
    const drums = batch.flatMap((operation) => {
      const { operationId } = operation.wire;
      // One that was tried may be on the server already.
      return operation.retryCount === 0 && !checkedIds.has(operationId) ? (readDrum(operation) ?? []) : [];
    });
    const projectId = drums[0]?.operation.wire.projectId;
    if (projectId === undefined) return false;
    for (const { operation } of drums) checkedIds.add(operation.wire.operationId);

    const known = (await packages.read(session, projectId))?.value;
    if (!known) return false;
    const objectIds = drums.flatMap(({ operation }) => findObjectsOf(known, operation.wire));
    try {
      await renewal.renewNews(session, projectId, [...new Set(objectIds)]);
    } catch {
      // Without news they go as they are; the delivery itself finds out what is wrong.
      access.assertVaultKey(session);
      return false;
    }
    const stored = (await packages.read(session, projectId))?.value;
    if (!stored) return false;
    const contested = drums.filter(({ operation }) => {
      const cable = findCableOfEnd(stored, operation.wire.objectId);
      const ofCable = drums.filter((other) =>
        cable?.ends.some(({ id }) => id === other.operation.wire.objectId),
      );
      const expected = ofCable.flatMap(({ seen, entered }) => [seen, entered]);
      return cable && !expected.includes(cable.cableDrumId ?? null);
    });
    const changes = contested.map(({ operation }) => ({
      id: operation.wire.operationId,
      change: ({ syncStatus }: QueuedOperation) =>
        syncStatus === 'PENDING'
          ? ({ syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' } as const)
          : undefined,
    }));
    return (await queue.change(session, changes)).size > 0;
  };
}

function readDrum(operation: QueuedOperation) {
  const entered = listChanged(operation).find(([name]) => name === 'cableDrumId');
  return operation.seen && entered && { operation, entered: entered[1], seen: operation.seen.cableDrumId };
}
