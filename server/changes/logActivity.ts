import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import type { ActivityAction } from '../records/activityActions.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Adds an entry about a changed record to the project's log. Returns the entry's id. */
export function logActivity(
  project: ProjectRecord,
  change: Change,
  action: ActivityAction,
  kind: EntityKind,
  objectId: string,
  changes: Readonly<Record<string, unknown>> | null = null,
): string {
  const id = change.newId();
  project.activity.push({
    id,
    action,
    createdAt: change.at,
    actorId: change.userId,
    kind,
    objectId,
    changes,
  });
  return id;
}
