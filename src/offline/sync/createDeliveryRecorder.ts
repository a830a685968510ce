import { ApiError } from '../../core/api/ApiError.ts';
import { syncErrorCode } from '../offlineError.ts';
import type { OfflineClock, OperationPatch, QueuedOperation } from '../offlineTypes.ts';
import { isToBeSent } from '../queue/classifyOperation.ts';
import {
  asDelivered,
  deliveredState,
  type OperationChange,
  type OperationQueue,
} from '../queue/createOperationQueue.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { classifyBatchFailure, type DeliveryOutcome } from './classifyAnswer.ts';
import type { ProjectMarks } from './createProjectMarks.ts';
import type { SyncStateStore } from './createSyncState.ts';
import { retryState } from './retryState.ts';
import { type RunProgress, skipProject } from './runProgress.ts';
import { isPhoto } from './selectSyncBatch.ts';

const DEPENDENCY_WAIT_MS = 5_000;

export interface Answered {
  readonly operation: QueuedOperation;
  readonly outcome: DeliveryOutcome;
}

/** Records the progress of a run's operations in the queue. */
export interface DeliveryRecorder {
  /** Returns false if an operation was discarded in the meantime: the caller then selects a new batch. */
  readonly markAsSent: (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<boolean>;
  /** Refuses an operation that can't even be sent. */
  readonly refuse: (run: RunProgress, operation: QueuedOperation, code: string) => Promise<void>;
  readonly takeAnswers: (run: RunProgress, answers: readonly Answered[]) => Promise<void>;
  /** For operations whose request failed as a whole. Rethrows errors that end the run. */
  readonly takeFailure: (
    run: RunProgress,
    batch: readonly QueuedOperation[],
    failure: unknown,
  ) => Promise<void>;
  /** Only changes operations that are still in flight, so that the user's own changes in the meantime are kept. */
  readonly changeSent: (
    run: RunProgress,
    operations: readonly QueuedOperation[],
    patchOf: OperationChange['change'],
  ) => Promise<void>;
}

interface Dependencies {
  readonly queue: OperationQueue;
  readonly marks: ProjectMarks;
  readonly state: SyncStateStore;
  readonly clock: OfflineClock;
}

export function createDeliveryRecorder({ queue, marks, state, clock }: Dependencies): DeliveryRecorder {
  async function markAsSent(run: RunProgress, batch: readonly QueuedOperation[]): Promise<boolean> {
    const marked = await note(
      run,
      batch.map(({ wire }) => ({
        id: wire.operationId,
        change: (operation) =>
          isToBeSent(operation) ? { wire, syncStatus: 'SYNCING', lastError: null } : undefined,
      })),
    );
    if (marked && marked.size < batch.length) return false;
    for (const { wire } of batch) run.triedIds.add(wire.operationId);
    return true;
  }

  /** Returns the ids of the changed operations, or undefined if the disk is full. */
  async function note(
    run: RunProgress,
    changes: readonly OperationChange[],
  ): Promise<ReadonlySet<string> | undefined> {
    let changed: ReadonlySet<string> | undefined;
    const isStored = await storeUnlessFull(async () => {
      changed = await queue.change(run.session, changes, { lease: run.lease, isRepeatable: true });
    });
    run.isDiskFull ||= !isStored;
    return changed;
  }

  async function refuse(run: RunProgress, { wire }: QueuedOperation, lastError: string): Promise<void> {
    run.triedIds.add(wire.operationId);
    const change = (operation: QueuedOperation) =>
      isToBeSent(operation) ? { syncStatus: 'REJECTED' as const, lastError } : undefined;
    await note(run, [{ id: wire.operationId, change }]);
  }

  async function takeAnswers(run: RunProgress, answers: readonly Answered[]): Promise<void> {
    await takeConfirmations(run, answers);
    const others = answers.filter(({ outcome }) => outcome.type !== 'CONFIRMED');
    if (others.length === 0) return;
    if (others.some(({ outcome }) => outcome.type === 'PAUSE')) state.applyRateLimit();
    const outcomes = new Map(others.map(({ operation, outcome }) => [operation.wire.operationId, outcome]));
    await changeSent(
      run,
      others.map(({ operation }) => operation),
      (operation) =>
        nextState(
          operation,
          outcomes.get(operation.wire.operationId),
          clock.now(),
          state.getRateLimitUntil(),
        ),
    );
    const deleted = others.find(({ outcome }) => outcome.type === 'PROJECT_DELETED');
    if (deleted) await parkProject(run, deleted.operation);
    if (others.some(({ outcome }) => outcome.type === 'SIGNED_OUT')) throw new ApiError(401, 'UNAUTHORIZED');
  }

  /** Confirmations count even if another window holds the lease by now, whatever the operation's current state. */
  async function takeConfirmations(run: RunProgress, answers: readonly Answered[]): Promise<void> {
    for (const { operation, outcome } of answers) {
      if (outcome.type !== 'CONFIRMED') continue;
      const { wire } = operation;
      const { result } = outcome;
      if (wire.operationType === 'PHOTO_UPLOAD') {
        await queue.confirmPhoto(run.session, wire.operationId, result);
      } else {
        run.unstored.push({ id: wire.operationId, change: () => deliveredState(result) });
      }
      run.delivered.set(wire.operationId, asDelivered(operation, result));
      run.appliedIds.add(wire.operationId);
    }
  }

  async function takeFailure(
    run: RunProgress,
    batch: readonly QueuedOperation[],
    failure: unknown,
  ): Promise<void> {
    const kind = classifyBatchFailure(failure);
    if (kind === 'END_RUN') throw failure;
    if (kind === 'PROJECT_DELETED') {
      const [first] = batch;
      if (first) await parkProject(run, first);
      return;
    }
    if (kind === 'PAUSE') state.applyRateLimit((failure as ApiError).retryAfterMs);
    const earliestAt = state.getRateLimitUntil();
    const code = kind === 'PAUSE' ? 'RATE_LIMITED' : syncErrorCode(failure);
    await changeSent(run, batch, (operation) => retryState(operation, code, clock.now(), earliestAt));
    if (kind === 'LEAVE_PROJECT_OUT') skipProject(run, batch, failure);
    if (kind === 'NO_ANSWER') {
      if (!batch.some(isPhoto)) throw failure;
      run.isWithoutPhotos = true;
      run.failure ??= code;
    }
  }

  async function parkProject(run: RunProgress, { wire }: QueuedOperation): Promise<void> {
    run.reachable.delete(wire.projectId);
    await storeUnlessFull(() => marks.markDeleted(run.session, wire.projectId));
  }

  async function changeSent(
    run: RunProgress,
    operations: readonly QueuedOperation[],
    patchOf: OperationChange['change'],
  ): Promise<void> {
    const changes = operations.map(({ wire }) => ({
      id: wire.operationId,
      change: (operation: QueuedOperation) =>
        operation.syncStatus === 'SYNCING' ? patchOf(operation) : undefined,
    }));
    if (changes.length > 0) await note(run, changes);
  }

  return { markAsSent, refuse, takeAnswers, takeFailure, changeSent };
}

function nextState(
  operation: QueuedOperation,
  outcome: DeliveryOutcome | undefined,
  now: number,
  rateLimitUntil: number,
): OperationPatch | undefined {
  switch (outcome?.type) {
    case 'RETRY':
      return retryState(operation, outcome.code, now);
    case 'PAUSE':
      return retryState(operation, outcome.code, now, rateLimitUntil);
    case 'WAIT_FOR_DEPENDENCY':
      return { syncStatus: 'PENDING', lastError: outcome.code, nextRetryAt: now + DEPENDENCY_WAIT_MS };
    case 'CONFLICT':
      return { syncStatus: 'CONFLICT', lastError: outcome.code, nextRetryAt: 0, awaitsRenewal: true };
    case 'REFUSED':
      // The stored package may be outdated and still offer the same input, so it has to be refreshed.
      return { syncStatus: 'REJECTED', lastError: outcome.code, awaitsRenewal: true };
    default:
      return undefined;
  }
}
