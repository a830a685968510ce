import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { readAnswer, tryAnswer } from '../../core/contracts/readAnswer.ts';
import { offlineError } from '../offlineError.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { classifyAnswer, classifyBatchFailure, OperationResult } from './classifyAnswer.ts';
import type { Answered, DeliveryRecorder } from './createDeliveryRecorder.ts';
import type { CheckDrums } from './createDrumCheck.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { SyncStateStore } from './createSyncState.ts';
import { creditOwnWork } from './creditOwnWork.ts';
import { brokenOffState } from './retryState.ts';
import { type RunProgress, skipProject } from './runProgress.ts';

interface Dependencies {
  readonly requests: RunRequests;
  readonly checkDrums: CheckDrums;
  readonly recorder: DeliveryRecorder;
  readonly state: SyncStateStore;
}

const BatchAnswer = lazySchema(() => z.object({ results: z.array(z.unknown()) }));

/**
 * Sends a project's operations in a single request, then one by one if a single operation may have made it fail.
 * Only throws errors that end the whole run.
 */
export function createBatchDelivery({ requests, checkDrums, recorder, state }: Dependencies) {
  async function deliverTogether(run: RunProgress, batch: readonly QueuedOperation[]): Promise<void> {
    if (!(await checkDrums(run, batch)) || !(await recorder.markAsSent(run, batch))) return;
    const failure = await send(run, batch);
    if (failure === undefined) return;
    const mayOneBeToBlame = batch.length > 1 && classifyBatchFailure(failure) === 'SEND_ONE_BY_ONE';
    if (mayOneBeToBlame) {
      await deliverOneByOne(run, batch, failure);
      return;
    }
    await recorder.takeFailure(run, batch, failure);
    if (classifyBatchFailure(failure) === 'SEND_ONE_BY_ONE') skipProject(run, batch, failure);
  }

  async function deliverOneByOne(
    run: RunProgress,
    batch: readonly QueuedOperation[],
    batchFailure: unknown,
  ): Promise<void> {
    const unsent: QueuedOperation[] = [];
    let hasAnswer = false;
    for (const operation of batch) {
      if (!run.reachable.has(operation.wire.projectId) || state.isRateLimited()) {
        unsent.push(operation);
        continue;
      }
      // The operation may have been discarded while the previous ones were in flight.
      if (!(await recorder.markAsSent(run, [operation]))) continue;
      const failure = await send(run, [{ ...operation, syncStatus: 'SYNCING' }]);
      if (failure === undefined) hasAnswer = true;
      else await recorder.takeFailure(run, [operation], failure);
    }
    await recorder.changeSent(run, unsent, brokenOffState);
    if (!hasAnswer) skipProject(run, batch, batchFailure);
  }

  /** Returns the error of the request, or undefined if every operation was answered. */
  async function send(run: RunProgress, batch: readonly QueuedOperation[]): Promise<unknown> {
    const [first] = batch;
    if (!first) return undefined;
    let results: unknown[];
    try {
      const path = apiPath`/projects/${first.wire.projectId}/offline/batch`;
      const body = JSON.stringify({ operations: batch.map(({ wire }) => wire) });
      const answer = await requests.ask(run, path, { method: 'POST', body }, { isJustMarked: true });
      results = readAnswer(BatchAnswer, answer).results;
    } catch (error) {
      return error instanceof z.ZodError ? offlineError('OFFLINE_RESPONSE_INVALID', error) : error;
    }
    const resultsById = new Map(
      results.flatMap((result) => {
        const parsed = tryAnswer(OperationResult, result);
        return parsed.success ? [[parsed.data.operationId, parsed.data] as const] : [];
      }),
    );
    const classified = batch.flatMap((operation): Answered[] => {
      const result = resultsById.get(operation.wire.operationId);
      return result ? [{ operation, outcome: classifyAnswer(operation, result) }] : [];
    });
    const answers = await creditOwnWork(requests, run, classified);
    if (answers.length === batch.length) {
      await recorder.takeAnswers(run, answers);
      return undefined;
    }
    // Confirmations count, but an incomplete answer says nothing reliable about the other operations.
    await recorder.takeAnswers(
      run,
      answers.filter(({ outcome }) => outcome.type === 'CONFIRMED'),
    );
    return offlineError('OFFLINE_RESPONSE_INVALID');
  }

  return deliverTogether;
}
