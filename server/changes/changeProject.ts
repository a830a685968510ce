/*
 * Changes the project's own fields after a version check and logs what writeFields returns.
 */
import type { ProjectUpdateInput } from '../../src/core/contracts/projects.ts';
import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

export function changeProject(
  project: ProjectRecord,
  change: Change,
  { version, description, ...fields }: ProjectUpdateInput,
): void {
  project.version = nextVersion(project.version, version);
  // An empty description is stored as null, so that there is only one way to say that a project
  // has none.
  const changes = writeFields(project, change, { ...fields, description: description || null });
  logActivity(project, change, 'PROJECT_UPDATED', 'Project', project.id, changes);
}
