import { syncErrorCode } from '../offlineError.ts';
import type { OfflineClock, QueuedOperation, StoredPackage, VaultSession } from '../offlineTypes.ts';
import type { PackageRenewal } from '../packages/createPackageRenewal.ts';
import { findObjectsOf } from '../packages/findObjectsOf.ts';
import { findCableOfEnd, hasOwnVersion } from '../packages/findStoredValues.ts';
import { AUTOMATIC_TRIES, mayBeKnown } from '../queue/classifyOperation.ts';
import type { ItemChange, OperationQueue } from '../queue/createOperationQueue.ts';
import { isRefused } from '../queue/findRefusedChains.ts';
import { listChanged } from '../queue/listChanged.ts';
import type { RecordShelf } from '../vault/createRecordShelf.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { retryState } from './retryState.ts';
import type { RunProgress } from './runProgress.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly packages: RecordShelf<StoredPackage>;
  readonly renewal: PackageRenewal;
  readonly clock: OfflineClock;
}

/** True when some of the batch became conflicts, so that it has to be chosen anew. */
export type CheckDrums = (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<boolean>;

/**
 * A drum belongs to the whole cable, but only its ends have versions: the server would let the drum of the crew at one end
 * silently take the place of the other crew's. So whoever sets one looks first.
 */
export function createDrumCheck({ access, queue, packages, renewal, clock }: Surroundings): CheckDrums {
  return async (run, batch) => {
    const isChanged = await check(run, batch);
    // Whatever has to be sent again is compared again.
    if (!isChanged) for (const { wire } of batch) run.checkedIds.delete(wire.operationId);
    return isChanged;
  };

  async function check(run: RunProgress, batch: readonly QueuedOperation[]): Promise<boolean> {
    const { session, checkedIds, appliedIds, triedIds } = run;
    const drums = batch
      .filter(({ wire }) => !checkedIds.has(wire.operationId) && !appliedIds.has(wire.operationId))
      .flatMap((operation) => readDrum(operation) ?? []);
    const projectId = drums[0]?.operation.wire.projectId;
    if (projectId === undefined) return false;
    const doubtfulIds = drums.flatMap(({ operation }) =>
      mayBeKnown(operation) ? [operation.wire.operationId] : [],
    );
    if (doubtfulIds.length > 0) await run.findApplied(projectId, doubtfulIds);
    if (!run.reachable.has(projectId)) return true;
    const unapplied = drums.filter(({ operation }) => !appliedIds.has(operation.wire.operationId));
    for (const { operation } of drums) checkedIds.add(operation.wire.operationId);
    if (unapplied.length === 0) return false;

    try {
      await renewCables(session, projectId, unapplied);
    } catch (failure) {
      access.assertVaultKey(session);
      // Nobody sends a drum unseen, unless looking fails for good.
      const waiting = unapplied.filter(({ operation }) => operation.retryCount < AUTOMATIC_TRIES);
      for (const { operation } of waiting) checkedIds.delete(operation.wire.operationId);
      return await hold(waiting, (item) => retryState(item, syncErrorCode(failure), clock.now()));
    }
    const stored = (await packages.read(session, projectId))?.value;
    const latestFirst = (await queue.list(session)).toReversed();
    const contested = unapplied.filter(({ operation, entered, seen }) => {
      const cable = stored && findCableOfEnd(stored, operation.wire.objectId);
      const expected = [entered, seen];
      // What the user saw there may be his own entry, at either end, that the server doesn't have yet.
      const awaited = new Set(operation.wire.dependsOn);
      for (const earlier of latestFirst) {
        if (!awaited.has(earlier.wire.operationId)) continue;
        for (const id of earlier.wire.dependsOn) awaited.add(id);
        const drum = readDrum(earlier);
        if (!drum || !cable?.ends.some(({ id }) => id === earlier.wire.objectId)) continue;
        if (earlier.syncStatus === 'SYNCED') break;
        if (drum.entered === expected.at(-1)) expected.push(drum.seen);
      }
      return cable && !expected.includes(cable.cableDrumId ?? null);
    });
    return await hold(contested, () => ({ syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' }));

    async function hold(held: readonly Drum[], patchOf: ItemChange['change']): Promise<boolean> {
      const changes = held.map(({ operation }) => ({
        id: operation.wire.operationId,
        change: (item: QueuedOperation) => (isRefused(item) ? undefined : patchOf(item)),
      }));
      for (const { id } of changes) triedIds.add(id);
      // On a full disk only this run knows of it.
      const isStored = await storeUnlessFull(() => queue.change(session, changes));
      run.isDiskFull ||= !isStored;
      return changes.length > 0;
    }
  }

  /** Some may be gone from the device since: a package expires, and goes while its project is out of reach. */
  async function renewCables(
    session: VaultSession,
    projectId: string,
    drums: readonly Drum[],
  ): Promise<void> {
    const stored = (await packages.read(session, projectId))?.value;
    const listObjects = ({ operation }: Drum) => (stored ? findObjectsOf(stored, operation.wire) : []);
    const gone = drums.filter((drum) => listObjects(drum).length === 0);
    if (gone.length > 0) {
      const objectIds = gone.flatMap(({ operation }) => operation.cable?.objectIds ?? []);
      await renewal.refreshPackage(projectId, [...new Set(objectIds)]);
    }
    await renewal.renewNews(session, projectId, [...new Set(drums.flatMap(listObjects))]);
  }
}

interface Drum {
  readonly operation: QueuedOperation;
  readonly entered: unknown;
  readonly seen: unknown;
}

function readDrum(operation: QueuedOperation): Drum | undefined {
  const entered = listChanged(operation).find(([name]) => !hasOwnVersion(name));
  if (!operation.seen || !entered) return undefined;
  const [name, value] = entered;
  return { operation, entered: value, seen: operation.seen[name] };
}
