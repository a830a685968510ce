import { ApiError } from '../../core/api/ApiError.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import { isOfflineError, syncErrorCode } from '../offlineError.ts';
import type { OfflineClock, OperationPatch, QueuedOperation } from '../offlineTypes.ts';
import type { PackageRenewal } from '../packages/createPackageRenewal.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { isProjectDeleted } from './classifyAnswer.ts';
import type { ProjectMarks } from './createProjectMarks.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { SyncStateStore } from './createSyncState.ts';
import { isStillAhead } from './isStillAhead.ts';
import type { RunProgress } from './runProgress.ts';

/** Delay after a refresh that failed temporarily. */
const PAUSE_MS = 60_000;

interface Dependencies {
  readonly requests: RunRequests;
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly renewal: PackageRenewal;
  readonly marks: ProjectMarks;
  readonly state: SyncStateStore;
  readonly clock: OfflineClock;
}

export interface DeliveryRenewal {
  /** Whether the operation was refused, and refreshing the possibly outdated package is due. */
  readonly isDue: (operation: QueuedOperation) => boolean;
  /** Refreshes packages after a delivery or refusal. New entries based on the old data would conflict again. */
  readonly renewPackages: (run: RunProgress, delivered?: readonly OperationWire[]) => Promise<void>;
}

export function createDeliveryRenewal(dependencies: Dependencies): DeliveryRenewal {
  const { requests, access, queue, renewal, marks, state, clock } = dependencies;

  function isDue({ awaitsRenewal, nextRetryAt }: QueuedOperation): boolean {
    return awaitsRenewal === true && !isStillAhead(nextRetryAt, clock.now(), PAUSE_MS);
  }

  async function renewPackages(run: RunProgress, delivered: readonly OperationWire[] = []): Promise<void> {
    const outdated = (await queue.list(run.session)).filter(isDue).map(({ wire }) => wire);
    for (const projectId of new Set([...delivered, ...outdated].map((wire) => wire.projectId))) {
      if (state.isRateLimited()) return;
      const isOfProject = (wire: OperationWire) => wire.projectId === projectId;
      const settled = outdated.filter(isOfProject);
      const note = (patch: OperationPatch) => {
        const changes = settled.map(({ operationId }) => ({ id: operationId, change: () => patch }));
        return storeUnlessFull(() => queue.change(run.session, changes, { isRepeatable: true }));
      };
      const arrived = delivered.filter(isOfProject);
      // A trial write: on a full disk the result can't be noted, and each run would download the project again.
      const canNote = await note({ awaitsRenewal: true });
      if (canNote || arrived.length > 0) await note(await renew(run, projectId, [...arrived, ...settled]));
    }
  }

  /** Returns the patch for the operations that waited for the refresh. */
  async function renew(
    run: RunProgress,
    projectId: string,
    changed: readonly OperationWire[],
  ): Promise<OperationPatch> {
    try {
      await renewal.renewAfterDelivery(run.session, projectId, changed, (path) => requests.ask(run, path));
    } catch (failure) {
      access.assertVaultKey(run.session);
      if (isOfflineError(failure, 'OFFLINE_SYNC_BUSY')) throw failure;
      run.failure ??= syncErrorCode(failure);
      if (failure instanceof ApiError && failure.status === 429) state.applyRateLimit(failure.retryAfterMs);
      if (isProjectDeleted(failure)) await storeUnlessFull(() => marks.markDeleted(run.session, projectId));
      if (isTransientError(failure)) return { nextRetryAt: clock.now() + PAUSE_MS };
    }
    // A permanent failure also ends the wait: the next preparation may still download the data.
    return { awaitsRenewal: undefined };
  }

  return { isDue, renewPackages };
}
