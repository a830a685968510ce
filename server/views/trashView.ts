import type { OfflineNotice, TrashedProject, TrashPreview } from '../../src/core/contracts/projectTrash.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { userRef } from './people.ts';

const day = 24 * 60 * 60_000;
const restorableDays = 30;

/** The number of objects, splices and photos in a project, shown before it is moved to the trash. */
export function trashPreview(project: ProjectRecord): TrashPreview {
  const { name, version, kvz, schachts, muffen, pops, plans, photos } = project;
  const approved = [...plans.values()].filter(({ status }) => status === 'APPROVED');
  return {
    name,
    version,
    objects: kvz.size + schachts.size + muffen.size + pops.size,
    tasks: approved.flatMap(({ assignments }) => assignments).length,
    photos: [...photos.values()].filter(({ removedAt }) => removedAt === null).length,
  };
}

export function trashedProjectView(store: Store, project: TrashedRecord): TrashedProject {
  const { id, name, version, deletedAt, deletedById } = project;
  const daysLeft = daysToRestore(deletedAt);
  return {
    id,
    name,
    version,
    deletedAt,
    deletedBy: userRef(store, deletedById),
    daysLeft,
    canRestore: daysLeft > 0,
    offlineNotices: offlineNotices(store, project),
  };
}

/** Days left to restore a project that was moved to the trash at this time, rounded up. */
export function daysToRestore(deletedAt: string): number {
  return Math.max(0, Math.ceil(restorableDays - (Date.now() - Date.parse(deletedAt)) / day));
}

export type TrashedRecord = ProjectRecord & { readonly deletedAt: string };

export function isInTrash(project: ProjectRecord): project is TrashedRecord {
  return project.deletedAt !== null;
}

/** Reports from an earlier stay in the trash are outdated. */
function offlineNotices(store: Store, { blockedDevices, deletedAt }: TrashedRecord): OfflineNotice[] {
  return [...blockedDevices.values()]
    .filter(({ reportedAt }) => reportedAt >= deletedAt)
    .map(({ userId, ...report }) => ({ ...report, user: userRef(store, userId) }));
}
