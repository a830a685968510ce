import { syncErrorCode } from '../offlineError.ts';
import type { QueuedOperation, VaultSession } from '../offlineTypes.ts';
import type { OperationChange } from '../queue/createOperationQueue.ts';
import type { SyncLease } from './createSyncLease.ts';

export interface RunProgress {
  readonly session: VaultSession;
  readonly lease: SyncLease;
  /** Projects that accept operations in this run. */
  readonly reachable: Set<string>;
  readonly triedIds: Set<string>;
  /** Operations confirmed in this run, in order of confirmation, as the queue will contain them once stored. */
  readonly delivered: Map<string, QueuedOperation>;
  /** All operations known to be applied by the server, including those that aren't in this queue. */
  readonly appliedIds: Set<string>;
  /** Operations whose state the server has already been asked for. */
  readonly askedIds: Set<string>;
  /** Confirmations that are stored while the next request is in flight. */
  readonly unstored: OperationChange[];
  /** Whether the connection is too weak for photos. Other operations still get through. */
  isWithoutPhotos: boolean;
  /** Whether the disk is full, so that only this run knows which operations it has tried. */
  isDiskFull: boolean;
  /** Why something wasn't delivered although the run continued. */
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

/** Excludes the projects of a batch from the rest of the run. */
export function skipProject(run: RunProgress, batch: readonly QueuedOperation[], failure: unknown): void {
  for (const { wire } of batch) run.reachable.delete(wire.projectId);
  run.failure ??= syncErrorCode(failure);
}
