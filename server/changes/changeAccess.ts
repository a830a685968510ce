/*
 * Access is stored in reverse, as a list of the users from whom it was withdrawn.
 */
import type { Change } from '../Change.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';

/** Grants or withdraws an employee's access to a project. */
export function changeAccess(
  project: ProjectRecord,
  change: Change,
  employee: UserRecord,
  hasAccess: boolean,
): void {
  // Equal values mean that something must change. An employee who isn't listed and is granted
  // access gives false and true, so nothing is written or logged.
  if (project.withdrawnUserIds.includes(employee.id) !== hasAccess) return;
  const others = project.withdrawnUserIds.filter((id) => id !== employee.id);
  project.withdrawnUserIds = hasAccess ? others : [...others, employee.id];
  const action = hasAccess ? 'MEMBER_ADDED' : 'MEMBER_REMOVED';
  logActivity(project, change, action, 'Project', project.id, { userName: employee.name });
}
