import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type {
  DeliveryState,
  OperationPatch,
  ProjectOperations,
  QueuedOperation,
  StoredPackage,
  VaultSession,
} from '../offlineTypes.ts';
import type { PackageStore } from '../packages/createPackageStore.ts';
import { classifyOperation, isParked } from '../queue/classifyOperation.ts';
import type { OperationChange, OperationQueue } from '../queue/createOperationQueue.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { isProjectDeleted } from './classifyAnswer.ts';
import type { SyncStateStore } from './createSyncState.ts';
import { brokenOffState } from './retryState.ts';

export interface ProjectMarks extends ProjectOperations {
  readonly markDeleted: (session: VaultSession, projectId: string) => Promise<void>;
  readonly markRevoked: (session: VaultSession, projectId: string) => Promise<void>;
  /** Whether the project is marked as deleted or has parked operations. */
  readonly isAwaited: (session: VaultSession, projectId: string) => Promise<boolean>;
  /** Shows the project and releases its parked operations, now that it is available again. */
  readonly restore: (session: VaultSession, projectId: string) => Promise<void>;
  /** Restores listed projects, and checks each stored project that the server no longer lists. */
  readonly checkStored: (session: VaultSession, listedProjectIds: readonly string[]) => Promise<void>;
  /** Asks the server why it no longer lists a project, and marks the project accordingly. */
  readonly checkUnlisted: (session: VaultSession, projectId: string) => Promise<void>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly vault: Vault;
  readonly queue: OperationQueue;
  readonly packages: PackageStore;
  readonly serverSession: ServerSession;
  readonly state: SyncStateStore;
  readonly events: EventTarget;
}

const Lifecycle = lazySchema(() => z.object({ deleted: z.boolean() }));

/**
 * Projects can be deleted, and access to them revoked, while a device holds work for them. Until the project is
 * available again, its package is hidden or emptied, and its undelivered operations are parked: each keeps the
 * state to restore.
 */
export function createProjectMarks(dependencies: Dependencies): ProjectMarks {
  const { access, vault, queue, packages, serverSession, state, events } = dependencies;
  /** The last report to the office, by project. Not repeated until the project is next deleted or restored. */
  const reportedByProject = new Map<string, string>();

  async function markDeleted(session: VaultSession, projectId: string): Promise<void> {
    const hasChanged = await changeProject(
      session,
      projectId,
      (stored) => (stored.deleted ? undefined : { ...stored, deleted: true }),
      (operation) =>
        isUnfinished(operation) && operation.lastError !== 'PROJECT_DELETED'
          ? park(operation, { syncStatus: 'CONFLICT', lastError: 'PROJECT_DELETED' })
          : undefined,
    );
    if (hasChanged) reportedByProject.delete(projectId);
    reportInBackground(session, projectId);
  }

  async function markRevoked(session: VaultSession, projectId: string): Promise<void> {
    await changeProject(
      session,
      projectId,
      (stored) => (stored.revoked ? undefined : emptyShell(stored)),
      (operation) =>
        isUnfinished(operation) && operation.lastError !== 'OFFLINE_ACCESS_REVOKED'
          ? park(operation, { syncStatus: 'REJECTED', lastError: 'OFFLINE_ACCESS_REVOKED' })
          : undefined,
    );
  }

  async function restore(session: VaultSession, projectId: string): Promise<void> {
    const hasChanged = await changeProject(
      session,
      projectId,
      (stored) => (stored.deleted ? { ...stored, deleted: false } : undefined),
      release,
    );
    if (!hasChanged) return;
    reportedByProject.delete(projectId);
    events.dispatchEvent(new Event('nrv:offline-queue-updated'));
    reportInBackground(session, projectId);
  }

  /** Changes package and operations atomically, so that no new write can build on an operation being parked. */
  function changeProject(
    session: VaultSession,
    projectId: string,
    changePackage: (stored: StoredPackage) => StoredPackage | undefined,
    change: OperationChange['change'],
  ): Promise<boolean> {
    return packages.mark(session, projectId, changePackage, async () => {
      const concerned = (await listOf(session, projectId)).filter(
        (operation) => change(operation) !== undefined,
      );
      return await queue.prepareChange(
        session,
        concerned.map(({ wire }) => ({ id: wire.operationId, change })),
      );
    });
  }

  async function isAwaited(session: VaultSession, projectId: string): Promise<boolean> {
    const stored = await packages.read(session, projectId);
    return Boolean(stored?.deleted) || (await listOf(session, projectId)).some(isParked);
  }

  /** The project's undelivered operations. */
  async function listOf(session: VaultSession, projectId: string): Promise<QueuedOperation[]> {
    return (await queue.list(session)).filter(
      ({ wire, syncStatus }) => wire.projectId === projectId && syncStatus !== 'SYNCED',
    );
  }

  async function checkStored(session: VaultSession, listedProjectIds: readonly string[]): Promise<void> {
    const listed = new Set(listedProjectIds);
    const parkedIds = (await queue.list(session)).filter(isParked).map(({ wire }) => wire.projectId);
    const stored = await packages.list(session);
    const deletedIds = stored.filter(({ deleted }) => deleted).map(({ project }) => project.id);
    for (const projectId of new Set([...parkedIds, ...deletedIds])) {
      if (listed.has(projectId)) await restore(session, projectId);
    }
    for (const { project, revoked } of stored) {
      if (!revoked && !listed.has(project.id) && !state.isRateLimited()) {
        await checkUnlisted(session, project.id);
      }
    }
  }

  async function checkUnlisted(session: VaultSession, projectId: string): Promise<void> {
    let failure: unknown;
    try {
      const answer = await serverSession.fetchWithTimeout(apiPath`/projects/${projectId}/lifecycle`);
      access.assertVaultKey(session);
      if (readAnswer(Lifecycle, answer).deleted) await markDeleted(session, projectId);
      return;
    } catch (error) {
      access.assertVaultKey(session);
      failure = error;
    }
    if (failure instanceof ApiError && failure.status === 429) state.applyRateLimit(failure.retryAfterMs);
    if (await serverSession.confirmsLostAccess(session, failure)) await markRevoked(session, projectId);
  }

  async function buildReport(session: VaultSession, projectId: string): Promise<string> {
    const unfinished = (await listOf(session, projectId)).filter(isUnfinished);
    const photoCount = unfinished.filter(({ wire }) => wire.operationType === 'PHOTO_UPLOAD').length;
    const deviceId = await vault.getDeviceId();
    access.assertVaultKey(session);
    return JSON.stringify({ deviceId, pendingCount: unfinished.length, photoCount });
  }

  async function sendReport(projectId: string, body: string): Promise<void> {
    const path = apiPath`/projects/${projectId}/offline/blocked`;
    await serverSession.fetchWithTimeout(path, { method: 'POST', body });
    reportedByProject.set(projectId, body);
  }

  /**
   * Tells the office in the background what this device holds for the project. A failed report is repeated when the
   * project is next marked as deleted or restored.
   */
  function reportInBackground(session: VaultSession, projectId: string): void {
    const report = async () => {
      const body = await buildReport(session, projectId);
      if (reportedByProject.get(projectId) === body || state.isRateLimited()) return;
      reportedByProject.set(projectId, body);
      await sendReport(projectId, body).catch((failure) => {
        // "PROJECT_DELETED" makes the layer call `markDeleted` again, which would repeat the report endlessly.
        if (!isProjectDeleted(failure)) reportedByProject.delete(projectId);
      });
    };
    report().catch(() => {}); // Without a readable vault, there is nothing to report.
  }

  return {
    markDeleted,
    markRevoked,
    isAwaited,
    restore,
    checkStored,
    checkUnlisted,
    markProjectDeleted: (projectId) => markDeleted(access.requireVault(), projectId),
    restoreDeletedProject: (projectId) => restore(access.requireVault(), projectId),
    reportBlockedDevice: async (projectId) =>
      await sendReport(projectId, await buildReport(access.requireVault(), projectId)),
    checkStoredProjects: (listedProjectIds) => checkStored(access.requireVault(), listedProjectIds),
  };
}

function isUnfinished(operation: QueuedOperation): boolean {
  const { category, isArchived } = classifyOperation(operation);
  return category !== 'SYNCED' && !isArchived;
}

/** Parks an operation. If it is already parked, keeps the state from before the first time. */
function park(
  operation: QueuedOperation,
  to: Pick<DeliveryState, 'syncStatus' | 'lastError'>,
): OperationPatch {
  const { syncStatus, lastError, retryCount, nextRetryAt } = operation;
  const before: DeliveryState = {
    syncStatus,
    lastError,
    retryCount,
    nextRetryAt,
    ...(syncStatus === 'SYNCING' && brokenOffState(operation)),
  };
  return { ...to, blockedByDeletion: operation.blockedByDeletion ?? before };
}

/** The patch that releases a parked operation; undefined for any other operation. */
function release(operation: QueuedOperation): OperationPatch | undefined {
  if (!isParked(operation)) return undefined;
  const { retryCount, blockedByDeletion } = operation;
  const start: DeliveryState = { syncStatus: 'PENDING', lastError: null, retryCount, nextRetryAt: 0 };
  return { ...start, ...blockedByDeletion, blockedByDeletion: undefined };
}

function emptyShell(stored: StoredPackage): StoredPackage {
  return {
    ...stored,
    revoked: true,
    project: { id: stored.project.id },
    objects: [],
    snapshots: [],
    cables: [],
    comments: [],
    activity: [],
    objectCount: 0,
    assignmentCount: 0,
  };
}
