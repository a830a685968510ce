import type { Change } from '../Change.ts';
import type { ProjectRecord } from '../records/project.ts';
import { writeFields } from './writeFields.ts';

const day = 24 * 60 * 60_000;
const restorableDays = 30;

/** Everything in it stays as it is. */
export function moveToTrash(project: ProjectRecord, change: Change): void {
  project.version += 1;
  writeFields(project, change, { deletedAt: change.at, deletedById: change.userId });
}

export function takeFromTrash(project: ProjectRecord, change: Change): void {
  project.version += 1;
  writeFields(project, change, { deletedAt: null, deletedById: null });
}

/** How long a project that was moved to the trash at this time can still be restored; the last day counts whole. */
export function daysToRestore(deletedAt: string): number {
  return Math.max(0, Math.ceil(restorableDays - (Date.now() - Date.parse(deletedAt)) / day));
}
