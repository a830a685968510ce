import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Writes a change into the history; kind and id name the object whose page shows the entry. */
export function logActivity(
  project: ProjectRecord,
  change: Change,
  action: string,
  kind: EntityKind,
  objectId: string,
  changes: Readonly<Record<string, unknown>> | null = null,
): void {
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
}
