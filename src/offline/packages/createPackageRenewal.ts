import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { offlineError } from '../offlineError.ts';
import type { OfflineClock, PackageOperations, VaultSession } from '../offlineTypes.ts';
import { isProjectDeleted } from '../sync/classifyAnswer.ts';
import type { ProjectMarks } from '../sync/createProjectMarks.ts';
import type { SyncStateStore } from '../sync/createSyncState.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { PackageStore } from './createPackageStore.ts';
import { findObjectsOf } from './findObjectsOf.ts';
import { findAddedOrRemoved, hasChanges } from './hasChanges.ts';
import { earliest, mergePackages, type PackageAnswer } from './mergePackages.ts';
import { readPackage } from './readPackage.ts';

const OBJECTS_AT_ONCE = 25;
const SHORTEST_PAUSE_MS = 5_000;

export type Ask = (path: ApiPath) => Promise<unknown>;

interface ObjectRenewal {
  readonly projectId: string;
  readonly objectIds: readonly string[];
  /** Number of objects in the whole project. */
  readonly totalObjects: number;
  /** The first `urgentCount` objects are stored as soon as they have arrived, the others together at the end. */
  readonly urgentCount?: number;
  readonly ask: Ask;
}

export interface PackageRenewal extends Pick<PackageOperations, 'refreshPackage'> {
  /**
   * Downloads and stores objects in batches. Deletes stored objects that the server no longer has. Returns the
   * answers.
   */
  readonly renewObjects: (session: VaultSession, renewal: ObjectRenewal) => Promise<readonly PackageAnswer[]>;
  /** Refreshes objects, but doesn't write the stored package if the answer contains nothing new. */
  readonly renewNews: (
    session: VaultSession,
    projectId: string,
    objectIds: readonly string[],
  ) => Promise<void>;
  readonly downloadWhole: (session: VaultSession, projectId: string, ask: Ask) => Promise<OfflinePackage>;
  /** Refreshes all stored objects of a project, starting with those that the delivered operations changed. */
  readonly renewAfterDelivery: (
    session: VaultSession,
    projectId: string,
    delivered: readonly OperationWire[],
    ask: Ask,
  ) => Promise<void>;
  /** After a failed request, applies a rate limit or marks the project as deleted or revoked, if that is why. */
  readonly noteFailure: (session: VaultSession, projectId: string, failure: unknown) => Promise<void>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly packages: PackageStore;
  readonly marks: ProjectMarks;
  readonly serverSession: ServerSession;
  readonly state: SyncStateStore;
  readonly clock: OfflineClock;
}

const ObjectTotals = lazySchema(() =>
  z.object({ objectCounts: z.record(z.string(), z.object({ total: z.number() })) }),
);

/** Brings the stored packages up to date with the server. */
export function createPackageRenewal(dependencies: Dependencies): PackageRenewal {
  const { access, packages, marks, serverSession, state, clock } = dependencies;

  async function renewObjects(
    session: VaultSession,
    { projectId, objectIds, totalObjects, urgentCount = 0, ask }: ObjectRenewal,
  ): Promise<readonly PackageAnswer[]> {
    const stored = await packages.read(session, projectId);
    // To survive interruptions, a first download is stored in batches. A refresh writes the large record once.
    const isRenewal = stored?.preparation?.complete === true;
    const answers: PackageAnswer[] = [];
    let waiting: PackageAnswer[] = [];
    const request = await startRequest(session, projectId);
    let basis = request.basis;

    const store = async () => {
      const [first, ...further] = waiting;
      waiting = [];
      if (first) await packages.merge(session, [first, ...further], totalObjects, basis);
      basis = await packages.noteBasis(session, projectId);
    };
    try {
      for (let start = 0; start < objectIds.length; start += OBJECTS_AT_ONCE) {
        const askedIds = objectIds.slice(start, start + OBJECTS_AT_ONCE);
        const path = apiPath`/projects/${projectId}/offline/package?ids=${askedIds.join()}`;
        const answer = { offlinePackage: readPackage(projectId, await ask(path)), askedIds };
        access.assertVaultKey(session);
        if (start === 0) basis = await request.takeAnswer();
        answers.push(answer);
        waiting.push(answer);
        const endsUrgent = start < urgentCount && start + OBJECTS_AT_ONCE >= urgentCount;
        if (!isRenewal || endsUrgent) await store();
      }
    } finally {
      // Keep what arrived before a failure, unless the vault has been locked meanwhile.
      if (access.isCurrent(session)) await store();
    }
    await dropLostCables(session, projectId, answers);
    return answers;
  }

  /**
   * Notes the stored revision before a request. An answer proves that the project exists, so its parked operations
   * are released before anything can build on the new data.
   */
  async function startRequest(session: VaultSession, projectId: string) {
    const basis = await packages.noteBasis(session, projectId);
    const wasAwaited = await marks.isAwaited(session, projectId);
    const takeAnswer = async () => {
      if (!wasAwaited) return basis;
      await marks.restore(session, projectId);
      return await packages.noteBasis(session, projectId);
    };
    return { basis, takeAnswer };
  }

  async function dropLostCables(
    session: VaultSession,
    projectId: string,
    answers: readonly PackageAnswer[],
  ): Promise<void> {
    const startedAt = earliest(answers.map(({ offlinePackage }) => offlinePackage.issuedAt));
    const askedIds = new Set(answers.flatMap(({ askedIds = [] }) => askedIds));
    if (startedAt !== undefined) await packages.dropLostCables(session, projectId, askedIds, startedAt);
  }

  async function renewNews(
    session: VaultSession,
    projectId: string,
    objectIds: readonly string[],
  ): Promise<void> {
    const ask: Ask = (path) => serverSession.fetchWithTimeout(path);
    for (let start = 0; start < objectIds.length; start += OBJECTS_AT_ONCE) {
      const askedIds = objectIds.slice(start, start + OBJECTS_AT_ONCE);
      const request = await startRequest(session, projectId);
      const path = apiPath`/projects/${projectId}/offline/package?ids=${askedIds.join()}`;
      const offlinePackage = readPackage(projectId, await ask(path));
      access.assertVaultKey(session);
      const basis = await request.takeAnswer();
      const stored = await packages.read(session, projectId);
      if (!stored) return;
      const changedIds = findAddedOrRemoved(stored, offlinePackage, askedIds);
      if (changedIds.length > 0) {
        // A cable only counts as deleted once the objects at all of its ends have been requested.
        const renewedIds = [...new Set([...askedIds, ...changedIds])];
        const totalObjects = await countObjects(projectId, ask);
        await renewObjects(session, { projectId, objectIds: renewedIds, totalObjects, ask });
      } else if (hasChanges(stored, offlinePackage)) {
        const totalObjects = stored.preparation?.totalObjects ?? stored.objects.length;
        await packages.merge(session, [{ offlinePackage, askedIds }], totalObjects, basis);
      }
    }
  }

  async function downloadWhole(session: VaultSession, projectId: string, ask: Ask): Promise<OfflinePackage> {
    const request = await startRequest(session, projectId);
    const whole = readPackage(projectId, await ask(apiPath`/projects/${projectId}/offline/package`));
    access.assertVaultKey(session);
    const basis = await request.takeAnswer();
    const { objectCount } = whole;
    const preparation = { totalObjects: objectCount, loadedObjects: objectCount, complete: true };
    await packages.replace(session, { ...whole, preparation }, basis);
    return whole;
  }

  async function countObjects(projectId: string, ask: Ask): Promise<number> {
    const summary = tryAnswer(ObjectTotals, await ask(apiPath`/projects/${projectId}/work?summary=true`));
    if (!summary.success) throw offlineError('OFFLINE_RESPONSE_INVALID', summary.error);
    return Object.values(summary.data.objectCounts).reduce((sum, { total }) => sum + total, 0);
  }

  async function renewAfterDelivery(
    session: VaultSession,
    projectId: string,
    delivered: readonly OperationWire[],
    ask: Ask,
  ): Promise<void> {
    const stored = await packages.read(session, projectId);
    if (!stored || stored.revoked) return;
    if (stored.objects.length === 0) {
      await downloadWhole(session, projectId, ask);
      return;
    }
    const changedIds = new Set(delivered.flatMap((wire) => findObjectsOf(stored, wire)));
    const objectIds = [...new Set([...changedIds, ...stored.objects.map(({ id }) => id)])];
    const totalObjects = await countObjects(projectId, ask);
    await renewObjects(session, { projectId, objectIds, totalObjects, urgentCount: changedIds.size, ask });
  }

  async function refreshPackage(projectId: string, objectIds?: readonly string[]): Promise<OfflinePackage> {
    const session = access.requireVault();
    if (state.isRateLimited()) {
      const left = state.getRateLimitUntil() - clock.now();
      throw new ApiError(429, 'RATE_LIMITED', Math.max(SHORTEST_PAUSE_MS, left));
    }
    await serverSession.verify(session);
    const ask: Ask = (path) => serverSession.fetchWithTimeout(path);
    try {
      if (!objectIds) return await downloadWhole(session, projectId, ask);
      const totalObjects = await countObjects(projectId, ask);
      const [first, ...further] = await renewObjects(session, { projectId, objectIds, totalObjects, ask });
      if (!first) return await downloadWhole(session, projectId, ask);
      return further.length === 0
        ? first.offlinePackage
        : mergePackages(undefined, [first, ...further], totalObjects);
    } catch (error) {
      await noteFailure(session, projectId, error);
      throw error;
    }
  }

  async function noteFailure(session: VaultSession, projectId: string, failure: unknown): Promise<void> {
    if (failure instanceof ApiError && failure.status === 429) state.applyRateLimit(failure.retryAfterMs);
    if (!access.isCurrent(session)) return;
    if (isProjectDeleted(failure)) await marks.markDeleted(session, projectId);
    else if (failure instanceof ApiError && [403, 404].includes(failure.status)) {
      // Find out whether the user has lost the project or only this request was refused. The next request repeats a
      // failed check.
      await marks.checkUnlisted(session, projectId).catch(() => {});
    }
  }

  return { renewObjects, renewNews, downloadWhole, renewAfterDelivery, refreshPackage, noteFailure };
}
