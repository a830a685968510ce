import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { collectAllPages } from '../../core/api/collectAllPages.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { type WorkFigures, WorkObject } from '../../core/contracts/work.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import { createMutex } from '../createMutex.ts';
import type { OfflineClock, PackageOperations, StoredPackage, VaultSession } from '../offlineTypes.ts';
import type { ProjectMarks } from '../sync/createProjectMarks.ts';
import type { SyncStateStore } from '../sync/createSyncState.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { listedFigures } from '../work/listedFigures.ts';
import { packageWorkSummary } from '../work/packageWorkSummary.ts';
import type { PackagePreparation } from './createPackagePreparation.ts';
import type { PackageRenewal } from './createPackageRenewal.ts';
import type { PackageStore } from './createPackageStore.ts';
import { findRecordHolders } from './findRecordHolders.ts';
import { isUsablePackage } from './isUsablePackage.ts';
import { type CompleteList, completeLists, isBehind, type ListedEntry, listedState } from './listedState.ts';

const PAUSE_MS = 15_000;

const Identified = lazySchema(() => WorkObject.pick({ id: true }));

interface Dependencies {
  readonly access: VaultAccess;
  readonly packages: PackageStore;
  readonly renewal: PackageRenewal;
  readonly preparation: PackagePreparation;
  readonly marks: ProjectMarks;
  readonly serverSession: ServerSession;
  readonly state: SyncStateStore;
  readonly isOnline: () => boolean;
  readonly clock: OfflineClock;
}

type Upkeep = Pick<
  PackageOperations,
  | 'renewInBackground'
  | 'refreshStoredProjects'
  | 'refreshStoredWork'
  | 'refreshStoredList'
  | 'refreshStoredSummary'
>;

/**
 * Keeps the stored packages up to date with what the user sees and changes online. Runs in the background and
 * retries after temporary failures.
 */
export function createPackageUpkeep(dependencies: Dependencies): Upkeep {
  const { access, packages, renewal, preparation, marks, serverSession, state, isOnline, clock } =
    dependencies;
  const runExclusive = createMutex();
  /** Ids of the records to refresh, by project; an empty set stands for the whole project. */
  const awaited = new Map<string, ReadonlySet<string>>();
  /** Projects whose package was malformed or couldn't be stored. Project lists don't trigger another download. */
  const unfit = new Set<string>();
  /** The listed state that last triggered a refresh, by object or project id, so that it triggers only one. */
  const followed = new Map<string, string>();
  let owner: VaultSession | undefined;
  let isRunning = false;
  let stopTimer: (() => void) | undefined;

  function renewInBackground(projectId: string, recordIds: readonly string[]): void {
    if (access.getVaultUserId() === '') return;
    const session = takeOver();
    add(projectId, recordIds);
    start(session);
  }

  /** Drops the previous user's pending refreshes when the user has changed. */
  function takeOver(): VaultSession {
    if (!owner || !access.isCurrent(owner)) {
      awaited.clear();
      unfit.clear();
      followed.clear();
    }
    owner = access.requireVault();
    return owner;
  }

  function add(projectId: string, recordIds: readonly string[]): void {
    const waiting = awaited.get(projectId);
    const isWhole = recordIds.length === 0 || waiting?.size === 0;
    awaited.set(projectId, new Set(isWhole ? [] : [...(waiting ?? []), ...recordIds]));
  }

  function start(session: VaultSession): void {
    run(session).catch(leaveToPreparation);
  }

  async function run(session: VaultSession): Promise<void> {
    if (isRunning) return;
    isRunning = true;
    stopTimer?.();
    try {
      while (access.isCurrent(session) && isOnline() && !state.isRateLimited()) {
        const [next] = awaited;
        if (!next) return;
        const [projectId, recordIds] = next;
        awaited.delete(projectId);
        try {
          await renew(session, projectId, recordIds);
        } catch (failure) {
          if (!access.isCurrent(session)) return;
          await renewal.noteFailure(session, projectId, failure);
          if (!(failure instanceof ApiError)) unfit.add(projectId);
          if (!isTransientError(failure)) continue;
          add(projectId, [...recordIds]);
          return;
        }
      }
    } finally {
      isRunning = false;
      goOnLater();
    }
  }

  function goOnLater(): void {
    const session = owner;
    if (!session || !access.isCurrent(session) || awaited.size === 0) return;
    stopTimer = clock.startTimer(PAUSE_MS, () => start(session));
  }

  async function renew(
    session: VaultSession,
    projectId: string,
    recordIds: ReadonlySet<string>,
  ): Promise<void> {
    const stored = await packages.read(session, projectId);
    if (stored && recordIds.size > 0) {
      await renewal.renewNews(session, projectId, findRecordHolders(stored, [...recordIds]));
    } else await preparation.prepareProject(session, projectId);
  }

  async function refreshStoredProjects(listedIds: readonly string[]): Promise<void> {
    if (access.getVaultUserId() === '') return;
    const session = takeOver();
    // A due or running preparation downloads missing projects anyway.
    await preparation.prepareOfflinePackages();
    if (!access.isCurrent(session)) return;
    const stored = await packages.list(session);
    const usableIds = new Set(
      stored.filter((one) => isUsablePackage(one, clock.now())).map(({ project }) => project.id),
    );
    const isMissing = (id: string) => !usableIds.has(id) && !unfit.has(id);
    for (const projectId of listedIds.filter(isMissing)) renewInBackground(projectId, []);
    for (const projectId of usableIds) {
      if (!listedIds.includes(projectId)) await marks.checkUnlisted(session, projectId);
    }
  }

  async function refreshStoredWork(projectId: string, listed: readonly WorkObject[]): Promise<void> {
    if (access.getVaultUserId() === '') return;
    const stored = await packages.read(takeOver(), projectId);
    if (!stored || !isUsablePackage(stored, clock.now())) return;
    const behind = findBehind(stored, listed);
    if (behind.length > 0) renewInBackground(projectId, behind);
  }

  /** Ids of the listed objects that the device lacks or has in another state. */
  function findBehind(
    { user, objects, preparation }: StoredPackage,
    listed: readonly WorkObject[],
  ): string[] {
    const knownById = new Map(objects.map((object) => [object.id, object]));
    const isWanted = (object: WorkObject) => {
      const known = knownById.get(object.id);
      if (known) return isBehind(known, object);
      // If the device has only part of the project, only objects assigned to the user are worth a download.
      return preparation?.complete !== false || object.assignee?.id === user.id;
    };
    return listed
      .filter((object) => isWanted(object) && isNew(object.id, `${object.updatedAt} ${listedState(object)}`))
      .map(({ id }) => id);
  }

  async function refreshStoredList(
    list: CompleteList,
    listed: readonly ListedEntry[],
    projectId?: string,
  ): Promise<void> {
    if (access.getVaultUserId() === '') return;
    const stored = await packages.list(takeOver());
    const listedById = new Map(listed.map((object) => [object.id, object]));
    const describe = completeLists[list];
    for (const { project, user, objects } of stored.filter((one) => isUsablePackage(one, clock.now()))) {
      if (projectId !== undefined && project.id !== projectId) continue;
      const outdated = objects.flatMap((object) => {
        const entry = listedById.get(object.id);
        const state = entry && describe(entry, user.id);
        const key = `${list} ${object.id}`;
        if (state === describe(object, user.id)) {
          // An earlier difference may have come from an outdated list in the query cache, so it may occur again.
          followed.delete(key);
          return [];
        }
        return isNew(key, `${object.updatedAt} ${state}`) ? [object.id] : [];
      });
      if (outdated.length > 0) renewInBackground(project.id, outdated);
    }
  }

  function isNew(id: string, said: string): boolean {
    if (followed.get(id) === said) return false;
    followed.set(id, said);
    return true;
  }

  async function refreshStoredSummary(projectId: string, summary: WorkFigures): Promise<void> {
    if (access.getVaultUserId() === '') return;
    const session = takeOver();
    // A running preparation downloads the changes anyway.
    if (preparation.getPreparationState().running) await preparation.prepareOfflinePackages();
    if (!access.isCurrent(session) || !isOnline() || state.isRateLimited()) return;
    const stored = await packages.read(session, projectId);
    if (!stored || !isUsablePackage(stored, clock.now())) return;
    const isPart = stored.preparation?.complete === false;
    const figures = listedFigures(summary, isPart);
    const isKnown = figures === listedFigures(packageWorkSummary(stored), isPart);
    // As in `refreshStoredList`, an earlier difference may occur again.
    if (isKnown) followed.delete(projectId);
    if (isKnown || !isNew(projectId, figures)) return;
    try {
      const changed = isPart ? [] : await runExclusive(() => findChanged(stored));
      // Every package answer contains the project's figures, so refreshing any one object updates them.
      const renewed = changed.length > 0 ? changed : stored.objects.slice(0, 1).map(({ id }) => id);
      renewInBackground(projectId, renewed);
    } catch (failure) {
      followed.delete(projectId);
      await renewal.noteFailure(session, projectId, failure);
    }
  }

  async function findChanged(stored: StoredPackage): Promise<string[]> {
    const path = apiPath`/projects/${stored.project.id}/work`;
    const rows = await collectAllPages(path, 'objects', (page) => serverSession.fetchWithTimeout(page));
    const listed = rows.flatMap((row) => tryAnswer(WorkObject, row).data ?? []);
    // Listed objects that can't be parsed still exist.
    const listedIds = new Set(rows.map((row) => Identified.safeParse(row).data?.id));
    const gone = stored.objects.filter(({ id }) => !listedIds.has(id));
    return [...findBehind(stored, listed), ...gone.map(({ id }) => id)];
  }

  return {
    renewInBackground,
    refreshStoredProjects: (listedIds) => void refreshStoredProjects(listedIds).catch(leaveToPreparation),
    refreshStoredWork: (projectId, listed) =>
      void refreshStoredWork(projectId, listed).catch(leaveToPreparation),
    refreshStoredList: (...listed) => void refreshStoredList(...listed).catch(leaveToPreparation),
    refreshStoredSummary: (projectId, summary) =>
      void refreshStoredSummary(projectId, summary).catch(leaveToPreparation),
  };
}

/** Ignores a locked or full vault: the next preparation downloads what is missing. */
function leaveToPreparation(): void {}
