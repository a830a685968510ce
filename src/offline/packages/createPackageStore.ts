import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import { createMutex } from '../createMutex.ts';
import { isOfflineError, offlineError } from '../offlineError.ts';
import type {
  OfflineClock,
  PackageOperations,
  StorageService,
  StoredPackage,
  VaultRecord,
  VaultSession,
} from '../offlineTypes.ts';
import type { RecordCache } from '../vault/createRecordCache.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { VaultBudget } from '../vault/createVaultBudget.ts';
import type { RecordWrite, VaultRecords } from '../vault/createVaultRecords.ts';
import { retryConflicts } from '../vault/retryConflicts.ts';
import { readEstimate } from '../vault/vaultSpace.ts';
import { leaveOutUnshowable } from './leaveOutUnshowable.ts';
import { dropLostCables, mergePackages, type PackageAnswer, replacePackage } from './mergePackages.ts';

const PACKAGE_MAX_BYTES = 20 * 1024 * 1024;
const BROWSER_USAGE_RATIO = 0.95;

/** Revision of the stored package at the time of a request to the server. */
export interface PackageBasis {
  readonly projectId: string;
  readonly revision: number;
}

export interface PackageStore
  extends Pick<
    PackageOperations,
    'storePackage' | 'mergePackage' | 'purgeExpiredPackages' | 'deletePackages'
  > {
  readonly read: (session: VaultSession, projectId: string) => Promise<StoredPackage | undefined>;
  readonly list: (session: VaultSession) => Promise<StoredPackage[]>;
  readonly noteBasis: (session: VaultSession, projectId: string) => Promise<PackageBasis>;
  /** Replaces the stored package, unless it has been marked as deleted or revoked since `basis`. */
  readonly replace: (session: VaultSession, incoming: StoredPackage, basis?: PackageBasis) => Promise<void>;
  /** Merges answers for some objects into the stored package, under the same condition as `replace`. */
  readonly merge: (
    session: VaultSession,
    answers: readonly [PackageAnswer, ...PackageAnswer[]],
    totalObjects: number,
    basis?: PackageBasis,
  ) => Promise<void>;
  readonly dropLostCables: (
    session: VaultSession,
    projectId: string,
    askedIds: ReadonlySet<string>,
    passStartedAt: string,
  ) => Promise<void>;
  /**
   * Changes a stored package atomically with other records, without a space check. Returns whether anything was
   * written.
   */
  readonly mark: (
    session: VaultSession,
    projectId: string,
    change: (stored: StoredPackage) => StoredPackage | undefined,
    prepareOthers: () => Promise<RecordWrite[]>,
  ) => Promise<boolean>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly records: VaultRecords;
  readonly packages: RecordCache<StoredPackage>;
  readonly budget: VaultBudget;
  readonly storageManager: StorageService | undefined;
  readonly clock: OfflineClock;
}

/** Reads and writes the packages. Every write is based on the package as currently stored. */
export function createPackageStore(dependencies: Dependencies): PackageStore {
  const { access, records, packages, budget, storageManager, clock } = dependencies;
  const runExclusive = createMutex();

  async function read(session: VaultSession, projectId: string): Promise<StoredPackage | undefined> {
    // A corrupt package counts as missing; the next download replaces it.
    return (await packages.read(session, projectId))?.value;
  }

  async function list(session: VaultSession): Promise<StoredPackage[]> {
    const projectIds = [...(await packages.readAll(session)).keys()];
    const stored = await Promise.all(projectIds.map((projectId) => read(session, projectId)));
    return stored.filter((offlinePackage) => offlinePackage !== undefined);
  }

  /** Calls `decide` again if another window has written the package in the meantime. */
  function change(
    session: VaultSession,
    projectId: string,
    decide: (stored: StoredPackage | undefined, revision: number) => StoredPackage | undefined,
  ): Promise<void> {
    return runExclusive(() =>
      retryConflicts(async () => {
        const { revision = 0, value: stored } = (await packages.read(session, projectId)) ?? {};
        const decided = decide(stored, revision);
        if (!decided) return;
        const changed = leaveOutUnshowable(decided);
        assertValid(changed);
        await records.write(
          session,
          [{ kind: 'package', id: projectId, basedOn: revision, value: changed }],
          {
            checkSpace: ([sealed]) => assertRoom(session, sealed, changed.bytes),
          },
        );
      }),
    );
  }

  const mark: PackageStore['mark'] = (session, projectId, decide, prepareOthers) =>
    runExclusive(() =>
      retryConflicts(async () => {
        const { revision = 0, value: stored } = (await packages.read(session, projectId)) ?? {};
        const changed = stored && decide(stored);
        const writes = await prepareOthers();
        if (changed) writes.push({ kind: 'package', id: projectId, basedOn: revision, value: changed });
        if (writes.length > 0) await records.write(session, writes);
        return writes.length > 0;
      }),
    );

  function assertValid({ user, schemaVersion, bytes, objectCount, objects }: StoredPackage): void {
    const isOwn = user.id === access.getVaultIdentity()?.id;
    const isWhole = schemaVersion === 1 && bytes <= PACKAGE_MAX_BYTES && objectCount === objects.length;
    if (!isOwn || !isWhole) throw offlineError('OFFLINE_PACKAGE_INVALID');
  }

  async function assertRoom(
    session: VaultSession,
    sealed: VaultRecord | undefined,
    bytes: number,
  ): Promise<void> {
    if (!sealed || (await budget.readGrowth(session, sealed)) <= 0) return;
    await budget.assertRoom(session, [sealed]);
    const browser = readEstimate(await storageManager?.estimate?.().catch(() => undefined));
    if (browser && browser.usage > 0 && browser.usage + bytes > BROWSER_USAGE_RATIO * browser.quota) {
      throw offlineError('OFFLINE_QUOTA');
    }
  }

  async function replace(
    session: VaultSession,
    incoming: StoredPackage,
    basis?: PackageBasis,
  ): Promise<void> {
    assertValid(incoming);
    await purgeExpired(session);
    await change(session, incoming.project.id, (stored, revision) =>
      isOutdated(stored, revision, basis) ? undefined : replacePackage(stored, incoming),
    );
  }

  async function merge(
    session: VaultSession,
    answers: readonly [PackageAnswer, ...PackageAnswer[]],
    totalObjects: number,
    basis?: PackageBasis,
  ): Promise<void> {
    await purgeExpired(session);
    await change(session, answers[0].offlinePackage.project.id, (stored, revision) => {
      if (isOutdated(stored, revision, basis)) return undefined;
      const isUsable = stored && !stored.revoked && !stored.deleted && !isExpired(stored, clock.now());
      return mergePackages(isUsable ? stored : undefined, answers, totalObjects);
    });
  }

  async function purgeExpired(session: VaultSession): Promise<number> {
    const expired = (await list(session)).filter((stored) => isExpired(stored, clock.now()));
    for (const { project } of expired) {
      await runExclusive(async () => {
        const { revision, value: stored } = (await packages.read(session, project.id)) ?? {};
        if (!stored || !isExpired(stored, clock.now())) return;
        await records.write(session, [{ kind: 'package', id: project.id, basedOn: revision }]);
      }).catch(keepRewritten);
    }
    return expired.length;
  }

  async function deletePackages(): Promise<void> {
    const session = access.requireVault();
    await runExclusive(async () => {
      const projectIds = await records.listIds(session, 'package');
      await records.write(
        session,
        projectIds.map((id) => ({ kind: 'package', id })),
      );
    });
  }

  return {
    read,
    list,
    noteBasis: async (session, projectId) => ({
      projectId,
      revision: (await packages.read(session, projectId))?.revision ?? 0,
    }),
    replace,
    merge,
    dropLostCables: async (session, projectId, askedIds, passStartedAt) => {
      await change(session, projectId, (stored) => {
        const remaining = stored && dropLostCables(stored, askedIds, passStartedAt);
        return remaining === stored ? undefined : remaining;
      });
    },
    mark,
    storePackage: (offlinePackage) => replace(access.requireVault(), offlinePackage),
    mergePackage: (offlinePackage: OfflinePackage, totalObjects) =>
      merge(access.requireVault(), [{ offlinePackage }], totalObjects),
    purgeExpiredPackages: () => purgeExpired(access.requireVault()),
    deletePackages,
  };
}

/** An invalid time counts as not expired. */
export function isExpired({ expiresAt }: Pick<OfflinePackage, 'expiresAt'>, now: number): boolean {
  return Date.parse(expiresAt) < now;
}

/** Whether the project was marked as deleted or revoked after the answer had been requested. */
function isOutdated(stored: StoredPackage | undefined, revision: number, basis?: PackageBasis): boolean {
  return Boolean(stored?.deleted || stored?.revoked) && basis !== undefined && revision !== basis.revision;
}

function keepRewritten(error: unknown): void {
  if (!isOfflineError(error, 'OFFLINE_LOCAL_CONFLICT')) throw error;
}
