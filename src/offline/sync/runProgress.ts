import { syncErrorCode } from '../offlineError.ts';
import type { QueuedOperation, VaultSession } from '../offlineTypes.ts';
import type { OperationChange } from '../queue/createOperationQueue.ts';
import type { SyncLease } from './createSyncLease.ts';

/** What one run knows and has done so far. */
export interface RunProgress {
  readonly session: VaultSession;
  readonly lease: SyncLease;
  /** Projects that take operations in this run. */
  readonly reachable: Set<string>;
  readonly triedIds: Set<string>;
  /** What the server confirmed, in that order, as the queue will have it once that is stored. */
  readonly delivered: Map<string, QueuedOperation>;
  /** Of all operations, also of those that aren't in this queue, the ones that the server is known to have applied. */
  readonly appliedIds: Set<string>;
  /** What other operations wait for and the server has been asked about. */
  readonly askedIds: Set<string>;
  /** Confirmations that are stored while the next answer is under way. */
  readonly unstored: OperationChange[];
  /** The line is too weak for photos; other operations still get through. */
  isWithoutPhotos: boolean;
  /** Nothing can be noted, so that only this run knows what it has tried. */
  isDiskFull: boolean;
  /** What kept something from being delivered, though the run went on. */
  failure?: string;
}

export function startProgress(
  session: VaultSession,
  lease: SyncLease,
  delivered: RunProgress['delivered'],
): RunProgress {
  return {
    session,
    lease,
    delivered,
    reachable: new Set(),
    triedIds: new Set(),
    appliedIds: new Set(),
    askedIds: new Set(),
    unstored: [],
    isWithoutPhotos: false,
    isDiskFull: false,
  };
}

/** The rest of the project waits for the next run. */
export function leaveOut(run: RunProgress, batch: readonly QueuedOperation[], failure: unknown): void {
  for (const { wire } of batch) run.reachable.delete(wire.projectId);
  run.failure ??= syncErrorCode(failure);
}
