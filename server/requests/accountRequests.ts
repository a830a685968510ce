/*
 * Answers the requests that open, show and end sessions, create a company with its first
 * administrator, or replace a password. The two public requests start a session themselves, while
 * the others receive the caller's session. Login, registration and GET /auth/me all answer through
 * sessionView, so a client gets the same shape whichever way it obtained its session.
 */
import { randomUUID } from 'node:crypto';
import {
  type AuthSession,
  CompanyRegistrationInput,
  LoginInput,
  PasswordChangeInput,
} from '../../src/core/contracts/accounts.ts';
import { checkIsFree, createCompany, createUser } from '../accounts/createAccount.ts';
import { hashPassword, isPasswordOf } from '../accounts/passwords.ts';
import { endSessions, type Session, startSession } from '../accounts/sessions.ts';
import { publicRequest, request } from '../http/request.ts';
import { Refusal } from '../Refusal.ts';
import type { Store } from '../Store.ts';
import { userView } from '../views/people.ts';

/** Signing in and out, registering a company, and changing one's own password. */
export const accountRequests = [
  publicRequest('POST /auth/login', {}, async (call) => {
    const { store, read } = call;
    const { login, password } = read(LoginInput);
    // The attempt is counted before the password is checked, so a failed one stays counted. Only a
    // successful login reaches the call of forget below.
    store.loginLimit.countAttempt(login);
    const user = [...store.records.users.values()].find((candidate) => candidate.login === login);
    if (user === undefined || user.blocked || !(await isPasswordOf(user.passwordHash, password))) {
      throw new Refusal(401, 'INVALID_CREDENTIALS');
    }
    store.loginLimit.forget(login);
    return sessionView(store, startSession(call, user));
  }),

  publicRequest('POST /auth/register-company', {}, async (call) => {
    const { store, read } = call;
    const { login, email, adminName, companyName, password } = read(CompanyRegistrationInput);
    // Hashing is awaited before the check for a free login and email. From that check to
    // createUser nothing is awaited, so no other request can take either of them in between.
    const passwordHash = await hashPassword(password);
    checkIsFree(store.records, { login, email });
    const creation = { at: store.now(), newId: randomUUID };
    const company = createCompany(store.records, creation, companyName);
    const user = createUser(store.records, creation, company, {
      login,
      email,
      name: adminName ?? login,
      role: 'ADMIN',
      passwordHash,
      mustChangePassword: false,
    });
    return sessionView(store, startSession(call, user));
  }),

  request('GET /auth/me', { withTemporaryPassword: true }, ({ store, session }) =>
    sessionView(store, session),
  ),

  request('POST /auth/logout', { withTemporaryPassword: true }, ({ store, session }) => {
    store.records.sessions.delete(session.key);
    return {};
  }),

  // A wrong current password isn't answered with 401, since the session is still valid.
  request('POST /me/password', { withTemporaryPassword: true }, async ({ store, read, user, session }) => {
    const { currentPassword, newPassword } = read(PasswordChangeInput);
    if (!(await isPasswordOf(user.passwordHash, currentPassword))) throw new Refusal(422, 'PASSWORD_INVALID');
    // The current password is known to match at this point, so comparing the two plain texts is
    // enough to detect an unchanged password.
    if (newPassword === currentPassword) throw new Refusal(422, 'PASSWORD_UNCHANGED');
    user.passwordHash = await hashPassword(newPassword);
    user.mustChangePassword = false;
    endSessions(store, user.id, session.key);
    return { csrfToken: session.csrfToken };
  }),
];

function sessionView(store: Store, { user, csrfToken }: Session): AuthSession {
  return { user: { ...userView(store, user), offlineVerifiedAt: store.tick() }, csrfToken };
}
