import { ApiError } from '../../core/api/ApiError.ts';
import { isServerAway } from '../../core/api/isServerAway.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import type { OfflineClock, PackageOperations, StoredPackage, VaultSession } from '../offlineTypes.ts';
import type { SyncStateStore } from '../sync/createSyncState.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { PackagePreparation } from './createPackagePreparation.ts';
import type { PackageRenewal } from './createPackageRenewal.ts';
import type { PackageStore } from './createPackageStore.ts';
import { findRecordHolders } from './findRecordHolders.ts';
import { isUsablePackage } from './isUsablePackage.ts';

const PAUSE_MS = 15_000;

interface Surroundings {
  readonly access: VaultAccess;
  readonly packages: PackageStore;
  readonly renewal: PackageRenewal;
  readonly preparation: PackagePreparation;
  readonly state: SyncStateStore;
  readonly isOnline: () => boolean;
  readonly clock: OfflineClock;
}

type Upkeep = Pick<PackageOperations, 'renewInPassing' | 'followProjects' | 'followWork'>;

/**
 * Keeps the stored packages in step with what their user sees and does online. It runs behind the screens: nobody waits for
 * it, and what fails for the moment is tried again.
 */
export function createPackageUpkeep(surroundings: Surroundings): Upkeep {
  const { access, packages, renewal, preparation, state, isOnline, clock } = surroundings;
  /** The records to renew, by project; none named stands for the whole project. */
  const awaited = new Map<string, ReadonlySet<string>>();
  /** Projects that came but couldn't be stored: no list has them fetched again, only the next preparation. */
  const unfit = new Set<string>();
  let owner: VaultSession | undefined;
  let isRunning = false;
  let stopTimer: (() => void) | undefined;

  function renewInPassing(projectId: string, recordIds: readonly string[]): void {
    if (access.getVaultUserId() === '') return;
    if (!owner || !access.isCurrent(owner)) {
      awaited.clear();
      unfit.clear();
    }
    owner = access.requireVault();
    add(projectId, recordIds);
    start(owner);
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
          if (!isServerAway(failure)) continue;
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

  async function followProjects(listedIds: readonly string[]): Promise<void> {
    if (access.getVaultUserId() === '') return;
    const session = access.requireVault();
    // One that is due or under way brings them anyway.
    await preparation.prepareOfflinePackages();
    if (!access.isCurrent(session)) return;
    const stored = await packages.list(session);
    const usableIds = new Set(
      stored.filter((one) => isUsablePackage(one, clock.now())).map(({ project }) => project.id),
    );
    const isMissing = (id: string) => !usableIds.has(id) && !unfit.has(id);
    for (const projectId of listedIds.filter(isMissing)) renewInPassing(projectId, []);
  }

  async function followWork(projectId: string, listed: readonly WorkObject[]): Promise<void> {
    if (access.getVaultUserId() === '') return;
    const stored = await packages.read(access.requireVault(), projectId);
    if (!stored || !isUsablePackage(stored, clock.now())) return;
    const behind = findBehind(stored, listed);
    if (behind.length > 0) renewInPassing(projectId, behind);
  }

  return {
    renewInPassing,
    followProjects: (listedIds) => void followProjects(listedIds).catch(leaveToPreparation),
    followWork: (projectId, listed) => void followWork(projectId, listed).catch(leaveToPreparation),
  };
}

/** The listed objects that the device lacks, or knows in another state. */
function findBehind({ user, objects, preparation }: StoredPackage, listed: readonly WorkObject[]): string[] {
  const knownById = new Map(objects.map((object) => [object.id, object]));
  return listed
    .filter((object) => {
      const known = knownById.get(object.id);
      if (known) return stateOf(known) !== stateOf(object);
      // Of a project too large for the device only the user's own work is worth a download.
      return preparation?.complete !== false || object.assignee?.id === user.id;
    })
    .map(({ id }) => id);
}

function stateOf({ label, address, latitude, longitude, status, progress, ...object }: WorkObject): string {
  const { assignee, planNeedsReview = false, assignments = [] } = object;
  const splices = assignments.map((assignment) => [assignment.id, assignment.progress.completed]);
  return JSON.stringify([
    [label, address ?? null, latitude ?? null, longitude ?? null],
    [status, progress.percent, assignee?.id ?? null, planNeedsReview],
    splices,
  ]);
}

/** A vault that is closed or full ends them: whatever is missing then comes with the next preparation. */
function leaveToPreparation(): void {}
