/*
 * Lists the users of the caller's company and grants or withdraws access to a project, for admins
 * only. Both listings go through one function and differ in the predicate they pass; both access
 * requests go through another and differ in a boolean. The project records the ids of those whose
 * access was withdrawn, so a new employee is listed as a member without any write to the project.
 */
import type { ProjectMember } from '../../src/core/contracts/projects.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { changeAccess } from '../changes/changeAccess.ts';
import { type ProjectCall, projectRequest, request, type SignedInCall } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { UserRecord } from '../records/people.ts';
import { userView } from '../views/people.ts';
import { pageOfViews } from '../views/takePage.ts';

/** Access to a project. Every employee of the company has it until it is withdrawn. */
export const memberRequests = [
  request('GET /users', { adminOnly: true }, (call) => listUsers(call, () => true)),

  projectRequest('GET /members', { adminOnly: true }, (call) =>
    listUsers(call, ({ id, role }) => role === 'EMPLOYEE' && !call.project.withdrawnUserIds.includes(id)),
  ),

  projectRequest('PUT /members/:userId', { adminOnly: true }, (call) => setAccess(call, true)),
  projectRequest('DELETE /members/:userId', { adminOnly: true }, (call) => setAccess(call, false)),
];

function listUsers({ store, user, query }: SignedInCall, isListed: (user: UserRecord) => boolean) {
  const users = [...store.records.users.values()]
    .filter((candidate) => candidate.companyId === user.companyId && isListed(candidate))
    .sort((a, b) => naturalCompare(a.name, b.name));
  return pageOfViews(query, users, (listed): ProjectMember => {
    return { ...userView(store, listed), blocked: listed.blocked };
  });
}

function setAccess({ store, user, project, param, change }: ProjectCall, hasAccess: boolean) {
  const employee = found(store.records.users.get(param('userId')));
  // A user of another company, or one with a role other than EMPLOYEE, is passed to found as
  // undefined below, so the answer is the same as for an unknown id.
  const isOwn = employee.companyId === user.companyId && employee.role === 'EMPLOYEE';
  changeAccess(project, change(), found(isOwn ? employee : undefined), hasAccess);
  return {};
}
