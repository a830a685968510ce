import { z } from 'zod';
import { ApiError } from '../core/api/ApiError.ts';
import { type ApiPath, apiPath } from '../core/api/apiPath.ts';
import type { ApiRequest } from '../core/api/createServerClient.ts';
import type { OperationWire } from '../core/contracts/operations.ts';
import { encodeBase64Url } from './base64.ts';
import {
  classifyAnswer,
  classifyBatchFailure,
  classifyPhotoFailure,
  type DeliveryOutcome,
  OperationResult,
} from './classifyAnswer.ts';
import { deliveredState, type ItemChange, type OperationQueue } from './createOperationQueue.ts';
import type { PhotoStorage } from './createPhotoStorage.ts';
import type { ProjectMarks } from './createProjectMarks.ts';
import type { SyncLease } from './createSyncLease.ts';
import type { SyncStateStore } from './createSyncState.ts';
import { isOfflineError, offlineError, syncErrorCode } from './offlineError.ts';
import type { OfflineClock, OperationPatch, QueuedOperation, VaultSession } from './offlineTypes.ts';
import { retryState } from './retryState.ts';
import { isPhoto } from './selectSyncBatch.ts';

const PHOTO_TIMEOUT_MS = 120_000;
const DEPENDENCY_WAIT_MS = 5_000;

export interface AskTerms {
  readonly timeoutMs?: number;
  /** The operations have just been marked, and the lease was renewed with them. */
  readonly isJustMarked?: boolean;
}

/** What one run knows and has done so far. */
export interface RunProgress {
  readonly session: VaultSession;
  readonly lease: SyncLease;
  /** Sends a request while this run holds the lease and the vault is open for its user. */
  readonly ask: (path: ApiPath, init?: ApiRequest, terms?: AskTerms) => Promise<unknown>;
  /** Projects that take operations in this run. */
  readonly reachable: Set<string>;
  /** Asks anew whether the project does. */
  readonly checkProject: (projectId: string) => Promise<void>;
  readonly triedIds: Set<string>;
  /** What the server confirmed, in that order. */
  readonly delivered: Map<string, OperationWire>;
  /** Of all operations, also of those that aren't in this queue, the ones that the server is known to have applied. */
  readonly appliedIds: Set<string>;
  /** Confirmations that are stored while the next answer is under way. */
  readonly unstored: ItemChange[];
  /** The line is too weak for photos; other operations still get through. */
  holdsPhotos: boolean;
  /** What kept something from being delivered, though the run went on. */
  failure?: string;
}

export type DeliverBatch = (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<void>;

interface Surroundings {
  readonly queue: OperationQueue;
  readonly photos: PhotoStorage;
  readonly marks: ProjectMarks;
  readonly state: SyncStateStore;
  readonly clock: OfflineClock;
}

interface Answered {
  readonly operation: QueuedOperation;
  readonly outcome: DeliveryOutcome;
}

const BatchAnswer = z.object({ results: z.array(z.unknown()) });

/** Sends operations and turns every answer into their next state. Fails only with what ends the whole run. */
export function createBatchDelivery({ queue, photos, marks, state, clock }: Surroundings): DeliverBatch {
  async function deliverTogether(run: RunProgress, batch: readonly QueuedOperation[]): Promise<void> {
    if (!(await markAsSent(run, batch))) return;
    const failure = await send(run, batch, { isJustMarked: true });
    if (failure === undefined) return;
    const mayOneBeToBlame = batch.length > 1 && classifyBatchFailure(failure) === 'SEND_ONE_BY_ONE';
    if (mayOneBeToBlame) {
      await deliverOneByOne(run, batch, failure);
      return;
    }
    await takeFailure(run, batch, failure);
    if (classifyBatchFailure(failure) === 'SEND_ONE_BY_ONE') leaveOut(run, batch, failure);
  }

  /** False when one of them was discarded meanwhile: then the batch is chosen anew. */
  async function markAsSent(run: RunProgress, batch: readonly QueuedOperation[]): Promise<boolean> {
    const marked = await queue.change(
      run.session,
      batch.map(({ wire }) => ({ id: wire.operationId, change: startSending })),
      { lease: run.lease, isRepeatable: true },
    );
    if (marked.size < batch.length) return false;
    for (const id of marked) run.triedIds.add(id);
    return true;
  }

  async function deliverOneByOne(
    run: RunProgress,
    batch: readonly QueuedOperation[],
    batchFailure: unknown,
  ): Promise<void> {
    const ids = new Set(batch.map(({ wire }) => wire.operationId));
    const unsent: QueuedOperation[] = [];
    let hasAnswer = false;
    for (const operation of batch) {
      const { dependsOn, projectId } = operation.wire;
      const isHeldBack = dependsOn.some((id) => ids.has(id) && !run.delivered.has(id));
      if (isHeldBack || !run.reachable.has(projectId) || state.isRateLimited()) {
        unsent.push(operation);
        continue;
      }
      const failure = await send(run, [operation]);
      if (failure === undefined) hasAnswer = true;
      else await takeFailure(run, [operation], failure);
    }
    await changeSent(run, unsent, () => ({ syncStatus: 'PENDING' }));
    if (!hasAnswer) leaveOut(run, batch, batchFailure);
  }

  /** Gives the failure of the request; none when every operation got its answer. */
  async function send(
    run: RunProgress,
    batch: readonly QueuedOperation[],
    terms?: AskTerms,
  ): Promise<unknown> {
    const [first] = batch;
    if (!first) return undefined;
    let results: unknown[];
    try {
      const path = apiPath`/projects/${first.wire.projectId}/offline/batch`;
      const body = JSON.stringify({ operations: batch.map(({ wire }) => wire) });
      results = BatchAnswer.parse(await run.ask(path, { method: 'POST', body }, terms)).results;
    } catch (error) {
      return error instanceof z.ZodError ? offlineError('OFFLINE_RESPONSE_INVALID', error) : error;
    }
    const resultsById = new Map(
      results.flatMap((result) => {
        const parsed = OperationResult.safeParse(result);
        return parsed.success ? [[parsed.data.operationId, parsed.data] as const] : [];
      }),
    );
    const answers = batch.flatMap((operation): Answered[] => {
      const result = resultsById.get(operation.wire.operationId);
      return result ? [{ operation, outcome: classifyAnswer(operation, result) }] : [];
    });
    if (answers.length === batch.length) {
      await takeAnswers(run, answers);
      return undefined;
    }
    // What is confirmed counts; an answer with gaps says nothing certain about the rest.
    await takeAnswers(
      run,
      answers.filter(({ outcome }) => outcome.type === 'CONFIRMED'),
    );
    return offlineError('OFFLINE_RESPONSE_INVALID');
  }

  async function deliverPhoto(run: RunProgress, photo: QueuedOperation): Promise<void> {
    const { wire } = photo;
    let image: Uint8Array<ArrayBuffer> | undefined;
    try {
      if (wire.operationType === 'PHOTO_UPLOAD') {
        image = await photos.readPhotoBytes(run.session, wire.operationId);
      }
    } catch (error) {
      const isLost = isOfflineError(error, 'PHOTO_LOCAL_MISSING') || isOfflineError(error, 'OFFLINE_CORRUPT');
      if (!isLost) throw error;
      await queue.change(
        run.session,
        [
          {
            id: wire.operationId,
            change: (item) =>
              isSendable(item) ? { syncStatus: 'REJECTED', lastError: syncErrorCode(error) } : undefined,
          },
        ],
        { lease: run.lease },
      );
      return;
    }
    if (!(await markAsSent(run, [photo]))) return;

    let answer: unknown;
    try {
      answer = await (image ? upload(run, photo, image) : remove(run, photo));
    } catch (failure) {
      const isRefusal = failure instanceof ApiError && classifyBatchFailure(failure) !== 'END_RUN';
      // Not the photo may be refused but its whole project, and that may come back.
      if (isRefusal && [403, 404].includes(failure.status)) await run.checkProject(wire.projectId);
      if (!run.reachable.has(wire.projectId)) return;
      if (isRefusal && failure.status !== 0 && failure.status !== 429) {
        await takeAnswers(run, [{ operation: photo, outcome: classifyPhotoFailure(photo, failure) }]);
      } else {
        await takeFailure(run, [photo], failure);
      }
      return;
    }
    const outcome = classifyAnswer(photo, { status: 200, result: answer });
    await takeAnswers(run, [{ operation: photo, outcome }]);
  }

  function upload(run: RunProgress, { wire }: QueuedOperation, body: Uint8Array<ArrayBuffer>) {
    const mime = wire.operationType === 'PHOTO_UPLOAD' ? wire.payload.mime : '';
    const description = encodeBase64Url(new TextEncoder().encode(JSON.stringify(wire)));
    const headers = { 'Content-Type': mime, 'X-Photo-Operation': description };
    const path = apiPath`/projects/${wire.projectId}/work-photos/upload`;
    const terms = { timeoutMs: PHOTO_TIMEOUT_MS, isJustMarked: true };
    return run.ask(path, { method: 'POST', headers, body }, terms);
  }

  function remove(run: RunProgress, { wire }: QueuedOperation) {
    const photoId = wire.operationType === 'PHOTO_DELETE' ? wire.payload.photoId : '';
    const path = apiPath`/projects/${wire.projectId}/work-photos/${photoId}/remove`;
    return run.ask(path, { method: 'POST', body: JSON.stringify(wire) }, { isJustMarked: true });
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
      (item) => nextState(item, outcomes.get(item.wire.operationId), clock.now(), state.getRateLimitUntil()),
    );
    const deleted = others.find(({ outcome }) => outcome.type === 'PROJECT_DELETED');
    if (deleted) await parkProject(run, deleted.operation);
    if (others.some(({ outcome }) => outcome.type === 'SIGNED_OUT')) throw new ApiError(401, 'UNAUTHORIZED');
  }

  /** Stored even after the lease has gone to another window, and over whatever the item has become. */
  async function takeConfirmations(run: RunProgress, answers: readonly Answered[]): Promise<void> {
    for (const { operation, outcome } of answers) {
      if (outcome.type !== 'CONFIRMED') continue;
      const { operationId, operationType } = operation.wire;
      if (operationType === 'PHOTO_UPLOAD')
        await queue.confirmPhoto(run.session, operationId, outcome.result);
      else run.unstored.push({ id: operationId, change: () => deliveredState(outcome.result) });
      run.delivered.set(operationId, operation.wire);
      run.appliedIds.add(operationId);
    }
  }

  /** What becomes of operations whose request failed as a whole. */
  async function takeFailure(
    run: RunProgress,
    batch: readonly QueuedOperation[],
    failure: unknown,
  ): Promise<void> {
    const kind = classifyBatchFailure(failure);
    if (kind === 'END_RUN') throw failure;
    if (kind === 'PROJECT_DELETED') {
      for (const operation of batch.slice(0, 1)) await parkProject(run, operation);
      return;
    }
    if (kind === 'PAUSE') state.applyRateLimit((failure as ApiError).retryAfterMs);
    const earliestAt = state.getRateLimitUntil();
    const code = kind === 'PAUSE' ? 'RATE_LIMITED' : syncErrorCode(failure);
    await changeSent(run, batch, (item) => retryState(item, code, clock.now(), earliestAt));
    if (kind === 'LEAVE_PROJECT_OUT') leaveOut(run, batch, failure);
    if (kind === 'NO_ANSWER') {
      if (!batch.some(isPhoto)) throw failure;
      run.holdsPhotos = true;
      run.failure ??= code;
    }
  }

  async function parkProject(run: RunProgress, { wire }: QueuedOperation): Promise<void> {
    run.reachable.delete(wire.projectId);
    await marks.markDeleted(run.session, wire.projectId);
  }

  /** Only while the item still is on its way: what a person made of it meanwhile stays. */
  async function changeSent(
    run: RunProgress,
    operations: readonly QueuedOperation[],
    patchOf: ItemChange['change'],
  ): Promise<void> {
    const changes = operations.map(({ wire }) => ({
      id: wire.operationId,
      change: (item: QueuedOperation) => (item.syncStatus === 'SYNCING' ? patchOf(item) : undefined),
    }));
    if (changes.length === 0) return;
    await queue.change(run.session, changes, { lease: run.lease, isRepeatable: true });
  }

  return (run, batch) => {
    const [first] = batch;
    return first && isPhoto(first) ? deliverPhoto(run, first) : deliverTogether(run, batch);
  };
}

/** The rest of the project waits for the next run. */
function leaveOut(run: RunProgress, batch: readonly QueuedOperation[], failure: unknown): void {
  for (const { wire } of batch) run.reachable.delete(wire.projectId);
  run.failure ??= syncErrorCode(failure);
}

function startSending(item: QueuedOperation): OperationPatch | undefined {
  return isSendable(item) ? { syncStatus: 'SYNCING', lastError: null } : undefined;
}

function isSendable({ syncStatus }: QueuedOperation): boolean {
  return syncStatus === 'PENDING' || syncStatus === 'SYNCING' || syncStatus === 'RETRYABLE_ERROR';
}

function nextState(
  item: QueuedOperation,
  outcome: DeliveryOutcome | undefined,
  now: number,
  rateLimitUntil: number,
): OperationPatch | undefined {
  switch (outcome?.type) {
    case 'RETRY':
      return retryState(item, outcome.code, now);
    case 'PAUSE':
      return retryState(item, outcome.code, now, rateLimitUntil);
    case 'WAIT_FOR_DEPENDENCY':
      return { syncStatus: 'PENDING', lastError: outcome.code, nextRetryAt: now + DEPENDENCY_WAIT_MS };
    case 'CONFLICT':
      return { syncStatus: 'CONFLICT', lastError: outcome.code };
    case 'REFUSED':
      return { syncStatus: 'REJECTED', lastError: outcome.code };
    default:
      return undefined;
  }
}
