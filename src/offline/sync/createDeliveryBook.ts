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
import { leaveOut, type RunProgress } from './runProgress.ts';
import { isPhoto } from './selectSyncBatch.ts';

const DEPENDENCY_WAIT_MS = 5_000;

export interface Answered {
  readonly operation: QueuedOperation;
  readonly outcome: DeliveryOutcome;
}

/** Notes in the queue what becomes of the operations of a run. */
export interface DeliveryBook {
  /** False when one of them was discarded meanwhile: then the batch is chosen anew. */
  readonly markAsSent: (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<boolean>;
  /** An operation that can't even be sent. */
  readonly refuse: (run: RunProgress, operation: QueuedOperation, code: string) => Promise<void>;
  readonly takeAnswers: (run: RunProgress, answers: readonly Answered[]) => Promise<void>;
  /** For operations whose request failed as a whole. Fails with what ends the run. */
  readonly takeFailure: (
    run: RunProgress,
    batch: readonly QueuedOperation[],
    failure: unknown,
  ) => Promise<void>;
  /** Changes operations that are still on their way: what a person made of one meanwhile stays. */
  readonly changeSent: (
    run: RunProgress,
    operations: readonly QueuedOperation[],
    patchOf: OperationChange['change'],
  ) => Promise<void>;
}

interface Surroundings {
  readonly queue: OperationQueue;
  readonly marks: ProjectMarks;
  readonly state: SyncStateStore;
  readonly clock: OfflineClock;
}

export function createDeliveryBook({ queue, marks, state, clock }: Surroundings): DeliveryBook {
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

  /** Gives the ids of those that it changed; none at all on a full disk. */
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

  /** Stored even after the lease has gone to another window, and over whatever the operation has become. */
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
    if (kind === 'LEAVE_PROJECT_OUT') leaveOut(run, batch, failure);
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
      // The stored package may still allow it, where somebody would enter it again.
      return { syncStatus: 'REJECTED', lastError: outcome.code, awaitsRenewal: true };
    default:
      return undefined;
  }
}
