/*
 * Sets who is responsible for a KVz, Muffe or POP and logs the change. Assignments have their own
 * version, separate from the object's other data.
 */
import type { AssigneeInput } from '../../src/core/contracts/work.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { findWorkObject, type WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

const actions = { Kvz: 'KVZ_UPDATED', Muffe: 'MUFFE_UPDATED', Pop: 'POP_UPDATED' } as const;

/** Administrators may assign work to anybody. Other users may only take unassigned work themselves. */
export function assignWork(
  project: ProjectRecord,
  point: WorkPoint,
  change: Change,
  { version, assigneeId, isAdmin }: AssigneeInput & { readonly isAdmin: boolean },
): void {
  const object = found(findWorkObject(project, point));
  // Kept in a variable until the permission check has passed, so a refused request leaves the
  // object as it was.
  const assignmentVersion = nextVersion(object.assignmentVersion, version);
  // Both conditions must hold: a user can't take over a colleague's work, nor clear their own
  // assignment, since null is not their id.
  const isClaim = object.assigneeId === null && assigneeId === change.userId;
  if (!isAdmin && !isClaim) throw new Refusal(403, 'FORBIDDEN');
  object.assignmentVersion = assignmentVersion;
  const changes = writeFields(object, change, { assigneeId });
  logActivity(project, change, actions[point.kind], point.kind, point.id, changes);
}
