import type { ProjectRecord } from '../records/project.ts';

/** Does a write of several steps. One that any of them refuses leaves the project as it was. */
export function allOrNothing<Result>(
  project: ProjectRecord,
  write: (project: ProjectRecord) => Result,
): Result {
  write(structuredClone(project));
  return write(project);
}
