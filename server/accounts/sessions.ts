import { createHash, randomBytes } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import { Refusal } from '../Refusal.ts';
import type { UserRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';

/**
 * The session of a request. `key` and `csrfToken` are hashes of the cookie's secret, which the server doesn't
 * store.
 */
export interface Session {
  readonly key: string;
  readonly csrfToken: string;
  readonly user: UserRecord;
}

interface SignInCall {
  readonly store: Store;
  readonly headers: IncomingHttpHeaders;
  readonly answerHeaders: Record<string, string>;
}

/** Signs a user in and sets the session's cookie. The caller must return the CSRF token in the answer's body. */
export function startSession({ store, headers, answerHeaders }: SignInCall, user: UserRecord): Session {
  const secret = randomBytes(32).toString('base64url');
  store.records.sessions.set(keyOf(secret), { userId: user.id, createdAt: store.now() });
  answerHeaders['Set-Cookie'] = `${cookieName(headers)}=${secret}; Path=/api; HttpOnly; SameSite=Lax`;
  return { key: keyOf(secret), csrfToken: csrfTokenOf(secret), user };
}

/** Returns the session of a request, or undefined if it has ended or its user is blocked. */
export function findSession(store: Store, headers: IncomingHttpHeaders): Session | undefined {
  const secret = readCookie(headers);
  const session = store.records.sessions.get(keyOf(secret));
  const user = session && store.records.users.get(session.userId);
  if (user === undefined || user.blocked) return undefined;
  return { key: keyOf(secret), csrfToken: csrfTokenOf(secret), user };
}

/** Ends all sessions of a user, except the one with `keptKey`. */
export function endSessions(store: Store, userId: string, keptKey?: string): void {
  for (const [key, session] of store.records.sessions) {
    if (session.userId === userId && key !== keptKey) store.records.sessions.delete(key);
  }
}

/** Refuses writes without the session's CSRF token, which pages of other sites can't read. */
export function checkCsrfToken(session: Session, method: string, token: string | string[] | undefined): void {
  if (method !== 'GET' && token !== session.csrfToken) throw new Refusal(403, 'CSRF_INVALID');
}

function readCookie(headers: IncomingHttpHeaders): string {
  const prefix = `${cookieName(headers)}=`;
  const cookie = headers.cookie?.split('; ').find((candidate) => candidate.startsWith(prefix));
  return cookie?.slice(prefix.length) ?? '';
}

/**
 * Cookies ignore ports. If two servers on one machine used the same name, each would sign out the other's users.
 */
function cookieName({ host = '' }: IncomingHttpHeaders): string {
  return `session-${host.split(':')[1] ?? ''}`;
}

function keyOf(secret: string): string {
  return hashOf(`cookie ${secret}`);
}

function csrfTokenOf(secret: string): string {
  return hashOf(`csrf ${secret}`);
}

function hashOf(text: string): string {
  return createHash('sha256').update(text).digest('base64url');
}
