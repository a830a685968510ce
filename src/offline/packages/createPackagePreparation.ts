import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { collectAllPages } from '../../core/api/collectAllPages.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { readListing } from '../../core/contracts/readAnswer.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { offlineError } from '../offlineError.ts';
import type { OfflineClock, PreparationOperations, PreparationState, VaultSession } from '../offlineTypes.ts';
import { isProjectDeleted } from '../sync/classifyAnswer.ts';
import type { ProjectMarks } from '../sync/createProjectMarks.ts';
import type { SyncStateStore } from '../sync/createSyncState.ts';
import type { Vault } from '../vault/createVault.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { createCaptionSettings } from './createCaptionSettings.ts';
import type { PackageRenewal } from './createPackageRenewal.ts';
import type { PackageStore } from './createPackageStore.ts';

const REUSE_MS = 300_000;
const TIMEOUT_MS = 15_000;
const MOST_PROJECT_PAGES = 40;
const MOST_OBJECT_PAGES = 8;

const identified = lazySchema(() => z.object({ id: z.string() }));
const ProjectPage = lazySchema(() => z.object({ items: z.array(identified), total: z.number() }));
const ObjectPage = lazySchema(() => z.object({ objects: z.array(identified), total: z.number() }));

interface Dependencies {
  readonly access: VaultAccess;
  readonly vault: Vault;
  readonly packages: PackageStore;
  readonly renewal: PackageRenewal;
  readonly marks: ProjectMarks;
  readonly captions: ReturnType<typeof createCaptionSettings>;
  readonly serverSession: ServerSession;
  readonly state: SyncStateStore;
  readonly isOnline: () => boolean;
  readonly clock: OfflineClock;
}

export interface PackagePreparation
  extends Pick<PreparationOperations, 'getPreparationState' | 'prepareOfflinePackages'> {
  /** Downloads one project. Returns true if that covered all of its objects. */
  readonly prepareProject: (session: VaultSession, projectId: string) => Promise<boolean>;
}

/** Downloads the packages of all projects, so that crews have their data when they lose the connection. */
export function createPackagePreparation(dependencies: Dependencies): PackagePreparation {
  const { access, vault, packages, renewal, marks, captions, serverSession, state } = dependencies;
  const { isOnline, clock } = dependencies;
  let preparation: PreparationState = { running: false, projects: 0, ready: 0, partial: 0, error: '' };
  let running: { readonly session: VaultSession; readonly ending: Promise<void> } | undefined;
  let lastFinished: { readonly userId: string; readonly at: number } | undefined;
  access.subscribe({
    // If the browser has deleted its data, the user's next vault lacks all projects.
    onLock: () => {
      lastFinished = undefined;
    },
  });

  function prepareOfflinePackages(force = false): Promise<void> {
    if (running) {
      const { session, ending } = running;
      // A run for the previous user has to end before the current user's can start.
      return access.isCurrent(session) ? ending : ending.then(() => prepareOfflinePackages(force));
    }
    const userId = access.getVaultUserId();
    const isRecent = lastFinished?.userId === userId && clock.monotonic() - lastFinished.at < REUSE_MS;
    const isUseless = userId === '' || !isOnline() || state.isRateLimited() || (isRecent && !force);
    if (isUseless) return Promise.resolve();
    const session = access.requireVault();
    const ending = prepare(session, force).finally(() => {
      running = undefined;
      update({ running: false });
    });
    running = { session, ending };
    return ending;
  }

  async function prepare(session: VaultSession, force: boolean): Promise<void> {
    update({ running: true, projects: 0, ready: 0, partial: 0, error: '' });
    try {
      if (!force && (await reuseStored(session))) return;
      await serverSession.verify(session);
      captions.fetchPhotoSettings(session.userId).catch(() => {}); // Falls back to the stored caption.
      const isFinished = await prepareProjects(session);
      await storeStatus(session, !isFinished);
      if (isFinished) lastFinished = { userId: session.userId, at: clock.monotonic() };
    } catch (failure) {
      noteFailure(failure);
    }
  }

  function storeStatus(session: VaultSession, running: boolean): Promise<void> {
    const updatedAt = new Date(clock.now()).toISOString();
    return vault.writeValue(session, 'preparation', 'status', { ...preparation, running, updatedAt });
  }

  /**
   * Reuses the result of a recent preparation by another window, or by this one before a reload. Returns false if
   * there is none.
   */
  async function reuseStored(session: VaultSession): Promise<boolean> {
    const stored = await vault.readValue(session, 'preparation', 'status');
    const age = stored ? clock.now() - Date.parse(stored.updatedAt) : Number.POSITIVE_INFINITY;
    // A timestamp in the future was written before the clock was set back.
    if (!stored || stored.running || age < 0 || age >= REUSE_MS) return false;
    const { projects, ready, partial, error } = stored;
    update({ projects, ready, partial, error });
    lastFinished = { userId: session.userId, at: clock.monotonic() - age };
    return true;
  }

  /**
   * Returns false if the connection was lost meanwhile: the next preparation then starts as soon as the device is
   * online.
   */
  async function prepareProjects(session: VaultSession): Promise<boolean> {
    const { projectIds, total } = await listProjects(session);
    update({ projects: total, partial: total - projectIds.length });
    // Stored before the downloads, so that the device knows how much it lacks if they are interrupted.
    await storeStatus(session, true);
    await marks.checkStored(session, projectIds);
    for (const projectId of projectIds) {
      access.assertVaultKey(session);
      try {
        const isComplete = await prepareProject(session, projectId);
        update(isComplete ? { ready: preparation.ready + 1 } : { partial: preparation.partial + 1 });
      } catch (failure) {
        update({ partial: preparation.partial + 1 });
        noteFailure(failure);
        if (isProjectDeleted(failure)) await marks.markDeleted(session, projectId);
        if (!isOnline()) return false;
        if (state.isRateLimited()) return true;
      }
    }
    return true;
  }

  async function listProjects(session: VaultSession) {
    const projectIds = new Set<string>();
    let total = 0;
    for (let page = 1; page <= MOST_PROJECT_PAGES; page += 1) {
      const answer = parse(ProjectPage, await ask(session, apiPath`/projects?page=${page}`));
      for (const { id } of answer.items) projectIds.add(id);
      total = answer.total;
      if (projectIds.size >= total || answer.items.length === 0) break;
    }
    return { projectIds: [...projectIds], total };
  }

  async function prepareProject(session: VaultSession, projectId: string): Promise<boolean> {
    const { objectIds, total } = await listObjects(session, projectId);
    // Also refresh stored objects beyond the listed pages, or find out that they were deleted.
    const stored = await packages.read(session, projectId);
    const storedIds = (stored?.objects ?? []).map(({ id }) => id);
    const allIds = [...new Set([...objectIds, ...storedIds])];
    const askForProject = (path: ApiPath) => ask(session, path);
    if (allIds.length === 0) {
      await renewal.downloadWhole(session, projectId, askForProject);
    } else {
      await renewal.renewObjects(session, {
        projectId,
        objectIds: allIds,
        totalObjects: total,
        ask: askForProject,
      });
    }
    return objectIds.length >= total;
  }

  async function listObjects(session: VaultSession, projectId: string) {
    const objectIds = new Set<string>();
    let total = 0;
    for (let page = 1; page <= MOST_OBJECT_PAGES; page += 1) {
      const path = apiPath`/projects/${projectId}/work?page=${page}`;
      const answer = parse(ObjectPage, await ask(session, path));
      for (const { id } of answer.objects) objectIds.add(id);
      total = answer.total;
      if (objectIds.size >= total || answer.objects.length === 0) break;
    }
    if (objectIds.size >= total) return { objectIds: [...objectIds], total };
    // The user's own tasks are always needed. They come first, in case the download is interrupted.
    const path = apiPath`/projects/${projectId}/work?assignee=${session.userId}`;
    const tasks = await collectAllPages(path, 'objects', (page) => ask(session, page));
    const taskIds = parse(ObjectPage, { objects: tasks, total }).objects.map(({ id }) => id);
    return { objectIds: [...new Set([...taskIds, ...objectIds])], total };
  }

  async function ask(session: VaultSession, path: ApiPath): Promise<unknown> {
    if (!access.isCurrent(session)) throw offlineError('OFFLINE_ACCOUNT_MISMATCH');
    if (state.isRateLimited()) throw new ApiError(429, 'RATE_LIMITED');
    return await serverSession.fetchWithTimeout(path, {}, TIMEOUT_MS);
  }

  function noteFailure(failure: unknown): void {
    const isPause = failure instanceof ApiError && failure.status === 429;
    if (isPause && !state.isRateLimited()) state.applyRateLimit(failure.retryAfterMs);
    const message = failure instanceof Error ? failure.message : '';
    update({ error: isPause ? 'RATE_LIMITED' : message || 'OFFLINE_PREPARE_FAILED' });
  }

  function update(change: Partial<PreparationState>): void {
    preparation = { ...preparation, ...change };
    access.raiseChange();
  }

  return { getPreparationState: () => preparation, prepareOfflinePackages, prepareProject };
}

/** Rows that can't be parsed are skipped, so they count as missing on the device. */
function parse<Answer>(contract: z.ZodType<Answer>, answer: unknown): Answer {
  try {
    return readListing(contract, answer, ['items', 'objects']).data;
  } catch (error) {
    throw offlineError('OFFLINE_RESPONSE_INVALID', error);
  }
}
