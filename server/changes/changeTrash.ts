/*
 * Moves a project to the trash and back by setting or clearing the time and user of the deletion.
 */
import type { Change } from '../Change.ts';
import type { ProjectRecord } from '../records/project.ts';
import { writeFields } from './writeFields.ts';

/** Everything in the project stays unchanged. */
export function moveToTrash(project: ProjectRecord, change: Change): void {
  // Raised without a version from the user, so edits that were started before are outdated.
  project.version += 1;
  writeFields(project, change, { deletedAt: change.at, deletedById: change.userId });
}

export function takeFromTrash(project: ProjectRecord, change: Change): void {
  project.version += 1;
  writeFields(project, change, { deletedAt: null, deletedById: null });
}
