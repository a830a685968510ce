import type { ProjectRecord } from '../records/project.ts';

/** Runs a write of several steps atomically. The first run on a copy finds out whether any step refuses. */
export function allOrNothing<Result>(
  project: ProjectRecord,
  write: (project: ProjectRecord) => Result,
): Result {
  write(structuredClone(project));
  return write(project);
}
