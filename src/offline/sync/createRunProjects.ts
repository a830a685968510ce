import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { isOfflineError, offlineError, syncErrorCode } from '../offlineError.ts';
import type { PackageOperations, QueuedOperation } from '../offlineTypes.ts';
import type { PackageStore } from '../packages/createPackageStore.ts';
import { isParked, isToBeSent, mayBeKnown } from '../queue/classifyOperation.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { isProjectDeleted, isSessionFault } from './classifyAnswer.ts';
import type { ProjectMarks } from './createProjectMarks.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { RunProgress } from './runProgress.ts';

const MOST_STATUS_IDS = 1000;

const StatusAnswer = lazySchema(() => z.object({ applied: z.array(z.string()) }));

export interface RunProjects {
  /** Determines which projects accept operations in this run, and adds them to `reachable`. */
  readonly checkAll: (run: RunProgress, operations: readonly QueuedOperation[]) => Promise<void>;
  readonly check: (run: RunProgress, projectId: string) => Promise<void>;
  /**
   * Runs a step. An error that concerns only this project excludes it from the run; any other is rethrown. If the
   * project is deleted or no longer accessible, its operations are parked, and its copy is hidden or emptied.
   */
  readonly within: (run: RunProgress, projectId: string, step: () => Promise<void>) => Promise<void>;
  /** Asks which of the operations the server has applied, and adds them to `appliedIds`. */
  readonly findApplied: (
    run: RunProgress,
    projectId: string,
    operationIds: readonly string[],
  ) => Promise<void>;
  /**
   * Like `findApplied`, for dependencies that aren't in the queue and for dependent operations that may have been
   * sent.
   */
  readonly findMissing: (run: RunProgress, operations: readonly QueuedOperation[]) => Promise<void>;
}

interface Dependencies {
  readonly requests: RunRequests;
  readonly packages: PackageStore;
  readonly marks: ProjectMarks;
  readonly serverSession: ServerSession;
  readonly renewInBackground: PackageOperations['renewInBackground'];
}

/** Determines and updates the state of the run's projects. */
export function createRunProjects(dependencies: Dependencies): RunProjects {
  const { requests, packages, marks, serverSession, renewInBackground } = dependencies;

  async function checkAll(run: RunProgress, operations: readonly QueuedOperation[]): Promise<void> {
    const concerned = operations.filter((operation) => isToBeSent(operation) || isParked(operation));
    for (const projectId of new Set(concerned.map(({ wire }) => wire.projectId))) await check(run, projectId);
  }

  async function check(run: RunProgress, projectId: string): Promise<void> {
    await within(run, projectId, async () => {
      const answer = await requests.ask(run, apiPath`/projects/${projectId}`);
      if (!isRecordOf(projectId, answer)) throw offlineError('OFFLINE_RESPONSE_INVALID');
      await markUnlessFull(run, () => marks.restore(run.session, projectId));
      run.reachable.add(projectId);
      // The project's data was removed when access was lost, so download it again.
      const stored = await packages.read(run.session, projectId);
      if (stored?.revoked) renewInBackground(projectId, []);
    });
  }

  async function within(run: RunProgress, projectId: string, step: () => Promise<void>): Promise<void> {
    try {
      await step();
    } catch (failure) {
      if (endsRun(failure)) throw failure;
      run.reachable.delete(projectId);
      if (isProjectDeleted(failure)) {
        await markUnlessFull(run, () => marks.markDeleted(run.session, projectId));
      } else if (await serverSession.confirmsLostAccess(run.session, failure)) {
        await markUnlessFull(run, () => marks.markRevoked(run.session, projectId));
      } else {
        run.failure ??= syncErrorCode(failure);
      }
    }
  }

  async function findApplied(
    run: RunProgress,
    projectId: string,
    operationIds: readonly string[],
  ): Promise<void> {
    await within(run, projectId, async () => {
      for (let start = 0; start < operationIds.length; start += MOST_STATUS_IDS) {
        const slice = operationIds.slice(start, start + MOST_STATUS_IDS);
        const path = apiPath`/projects/${projectId}/offline/status`;
        const body = JSON.stringify({ operationIds: slice });
        const answer = tryAnswer(StatusAnswer, await requests.ask(run, path, { method: 'POST', body }));
        if (!answer.success) throw offlineError('OFFLINE_RESPONSE_INVALID', answer.error);
        for (const id of answer.data.applied) run.appliedIds.add(id);
      }
    });
  }

  async function findMissing(run: RunProgress, operations: readonly QueuedOperation[]): Promise<void> {
    const known = new Set(operations.map(({ wire }) => wire.operationId));
    for (const projectId of [...run.reachable]) {
      const waiting = operations.filter(
        (operation) => isToBeSent(operation) && operation.wire.projectId === projectId,
      );
      const missing = waiting.flatMap(({ wire }) => wire.dependsOn).filter((id) => !known.has(id));
      // Older builds sent operations together with their dependencies. The server may have applied some of them
      // already, with a guessed version.
      const sentEarly = waiting.filter(
        (operation) => operation.wire.dependsOn.length > 0 && mayBeKnown(operation),
      );
      const operationIds = [
        ...new Set([...missing, ...sentEarly.map(({ wire }) => wire.operationId)]),
      ].filter((id) => !run.askedIds.has(id) && !run.appliedIds.has(id));
      for (const id of operationIds) run.askedIds.add(id);
      await findApplied(run, projectId, operationIds);
    }
  }

  return { checkAll, check, within, findApplied, findMissing };
}

/** On a full disk the project's operations stay as they are, and the run reports the reason to the crew. */
async function markUnlessFull(run: RunProgress, mark: () => Promise<void>): Promise<void> {
  if (!(await storeUnlessFull(mark))) run.failure ??= 'OFFLINE_QUOTA';
}

function isRecordOf(projectId: string, answer: unknown): boolean {
  return typeof answer === 'object' && answer !== null && 'id' in answer && answer.id === projectId;
}

/** Whether a failure affects all projects: no answer, a rate limit, a lost session or lease, a locked vault. */
export function endsRun(failure: unknown): boolean {
  if (failure instanceof ApiError) {
    return failure.status === 0 || failure.status === 429 || isSessionFault(failure);
  }
  return !isOfflineError(failure, 'OFFLINE_RESPONSE_INVALID');
}
