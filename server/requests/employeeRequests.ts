/*
 * Lists, creates and changes the user accounts of the signed-in user's company. Handlers that
 * change an existing account first get it through `accountOf`, which keeps them inside that
 * company, and then write to the stored record itself. What a caller sees depends on the view:
 * `employeeView` for administrators, `colleagueView` for others. A password reset and a block also
 * end the sessions of the account.
 */
import {
  BlockInput,
  type Colleague,
  type Employee,
  EmployeeInput,
  EmployeeUpdateInput,
  PasswordResetInput,
} from '../../src/core/contracts/accounts.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { createUser } from '../accounts/createAccount.ts';
import { hashPassword } from '../accounts/passwords.ts';
import { endSessions } from '../accounts/sessions.ts';
import { request, type SignedInCall } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import type { UserRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { userView } from '../views/people.ts';
import { pageOfViews } from '../views/takePage.ts';
import { companyOf } from './companyRequests.ts';

/** The accounts of a company. Administrators manage them, other users only see their colleagues. */
export const employeeRequests = [
  request('GET /company/employees', {}, ({ store, user, query }) => {
    const accounts = accountsOf(store, user.companyId);
    if (user.role !== 'ADMIN') {
      // Blocked accounts and the user's own account are left out before the page is cut, so they
      // don't take up places in it.
      const colleagues = accounts.filter((account) => !account.blocked && account.id !== user.id);
      return pageOfViews(query, colleagues, colleagueView);
    }
    const wanted = accounts.filter(({ name, login }) => matchesSearch(query, name, login));
    return pageOfViews(query, wanted, (account) => employeeView(store, account));
  }),

  request('POST /company/employees', { adminOnly: true }, async (call) => {
    // The plain password is separated here, because the rest of the input is spread into the new
    // account.
    const { password, ...input } = call.read(EmployeeInput);
    const passwordHash = await hashPassword(password);
    const account = createUser(call.store.records, call.change(), companyOf(call), {
      ...input,
      role: 'EMPLOYEE',
      passwordHash,
      mustChangePassword: true,
    });
    return employeeView(call.store, account);
  }),

  request('PATCH /users/:userId', { adminOnly: true }, (call) => {
    const account = accountOf(call);
    const { name, role } = call.read(EmployeeUpdateInput);
    // Only a change away from ADMIN can lose the last administrator. With two unblocked
    // administrators one may be demoted; after that the other one is refused with 409.
    if (role !== 'ADMIN' && isLastAdmin(call.store, account)) throw new Refusal(409, 'LAST_ADMIN');
    Object.assign(account, { name, role });
    return employeeView(call.store, account);
  }),

  request('POST /users/:userId/password', { adminOnly: true }, async (call) => {
    const account = accountOf(call);
    // This refusal holds for any administrator account, including the caller's own.
    if (account.role === 'ADMIN') throw new Refusal(403, 'FORBIDDEN');
    account.passwordHash = await hashPassword(call.read(PasswordResetInput).password);
    account.mustChangePassword = true;
    // Sessions that were opened with the old password must not outlive it, so they end after the
    // new hash is set.
    endSessions(call.store, account.id);
    return {};
  }),

  request('PATCH /users/:userId/blocked', { adminOnly: true }, (call) => {
    const account = accountOf(call);
    const { blocked } = call.read(BlockInput);
    // Only blocking is refused for administrators. Unblocking one passes, since `blocked` is false
    // then.
    if (blocked && account.role === 'ADMIN') throw new Refusal(409, 'ADMIN_BLOCK_PROTECTED');
    account.blocked = blocked;
    if (blocked) endSessions(call.store, account.id);
    return employeeView(call.store, account);
  }),
];

function accountOf({ store, user, param }: SignedInCall): UserRecord {
  const account = found(store.records.users.get(param('userId')));
  // An account of another company gets 404 and not 403, so the answer doesn't tell that the id
  // exists there.
  if (account.companyId !== user.companyId) throw new Refusal(404, 'NOT_FOUND');
  return account;
}

function accountsOf(store: Store, companyId: string): UserRecord[] {
  // The spread makes a new array, so sorting leaves the order of the stored map alone.
  return [...store.records.users.values()]
    .filter((account) => account.companyId === companyId)
    .sort((a, b) => naturalCompare(a.name, b.name));
}

/**
 * Blocked administrators don't count, so one active and one blocked administrator still make the
 * active one the last. The comparison by identity works because `accountOf` and `accountsOf` take
 * their records from the same map.
 */
function isLastAdmin(store: Store, account: UserRecord): boolean {
  const admins = accountsOf(store, account.companyId).filter(
    ({ role, blocked }) => role === 'ADMIN' && !blocked,
  );
  return admins.length === 1 && admins[0] === account;
}

/**
 * Names the two fields one by one, so that a field added to the record later doesn't reach other
 * users by itself.
 */
function colleagueView({ name, role }: UserRecord): Colleague {
  return { name, role };
}

function employeeView(store: Store, account: UserRecord): Employee {
  const { blocked, createdAt } = account;
  return { ...userView(store, account), blocked, createdAt, projectCount: countProjects(store, account) };
}

/** Counts the active projects that an employee can open: all of the company, unless access was withdrawn. */
function countProjects(store: Store, { id, companyId, blocked }: UserRecord): number {
  // A blocked user can open nothing, so the projects needn't be searched.
  if (blocked) return 0;
  return [...store.records.projects.values()].filter(
    (project) =>
      project.companyId === companyId &&
      project.status === 'ACTIVE' &&
      project.deletedAt === null &&
      !project.withdrawnUserIds.includes(id),
  ).length;
}
