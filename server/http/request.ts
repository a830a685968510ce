import type { IncomingHttpHeaders } from 'node:http';
import { z } from 'zod';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import { checkCsrfToken, findSession, type Session } from '../accounts/sessions.ts';
import type { Change } from '../Change.ts';
import { publishEnded } from '../changes/changeAnalysis.ts';
import { found, Refusal } from '../Refusal.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import type { TestControls } from '../TestControls.ts';

/** What the handler of a request receives. */
export interface Call {
  readonly store: Store;
  readonly testControls: TestControls;
  readonly method: string;
  readonly path: string;
  readonly query: URLSearchParams;
  readonly headers: IncomingHttpHeaders;
  /** The raw body. */
  readonly bytes: Buffer;
  /** Aborts if the connection closes before the answer is sent. */
  readonly signal: AbortSignal;
  readonly answerHeaders: Record<string, string>;
  /** Returns a variable part of the path by its name, without the colon. */
  readonly param: (name: string) => string;
  /** Parses the JSON body and validates it against a contract. */
  readonly read: <Body>(contract: z.ZodType<Body>) => Body;
}

export interface SignedInCall extends Call {
  readonly user: UserRecord;
  readonly session: Session;
  /**
   * Returns the time and author of a change. Apply the change synchronously afterwards: a package issued in between
   * would have a later time but lack the change.
   */
  readonly change: () => Change;
}

export interface ProjectCall extends SignedInCall {
  readonly project: ProjectRecord;
}

interface Rules {
  /** The maximum length of the body, 16 KiB by default. */
  readonly maxBytes?: number;
}

interface SignedInRules extends Rules {
  readonly adminOnly?: true;
  /** Also allowed for users who must change their temporary password first. */
  readonly withTemporaryPassword?: true;
  /** Idempotent: a repeated `requestId` returns the first answer and changes nothing. */
  readonly once?: true;
}

interface ProjectRules extends SignedInRules {
  /** Also allowed for projects in the trash. */
  readonly inTrash?: true;
}

/** A request that the server handles. Variable parts of `path` are written as ":name". */
export interface RequestDefinition {
  readonly method: string;
  readonly path: string;
  readonly maxBytes: number;
  readonly answer: (call: Call) => unknown;
}

type MethodAndPath = `${'GET' | 'POST' | 'PATCH' | 'PUT' | 'DELETE'} /${string}`;

/** Defines a request that needs no session. */
export function publicRequest(
  methodAndPath: MethodAndPath,
  rules: Rules,
  answer: (call: Call) => unknown,
): RequestDefinition {
  const [method = '', path = ''] = methodAndPath.split(' ');
  return { method, path, maxBytes: rules.maxBytes ?? 16 * 1024, answer };
}

/** Defines a request that needs a signed-in user. */
export function request(
  methodAndPath: MethodAndPath,
  rules: SignedInRules,
  answer: (call: SignedInCall) => unknown,
): RequestDefinition {
  return publicRequest(methodAndPath, rules, (incoming) => {
    const call = signIn(incoming, rules);
    return answerOnce(call, rules, () => {
      checkRole(call.user, rules);
      return answer(call);
    });
  });
}

/** Defines a request below "/projects/:projectId". The given path is the rest, or "/" for the project itself. */
export function projectRequest(
  methodAndPath: MethodAndPath,
  rules: ProjectRules,
  answer: (call: ProjectCall) => unknown,
): RequestDefinition {
  const [method, path] = methodAndPath.split(' ');
  const wholePath = `${method} /projects/:projectId${path === '/' ? '' : path}` as MethodAndPath;
  return publicRequest(wholePath, rules, (incoming) => {
    const call = signIn(incoming, rules);
    const project = openProject(call);
    publishEnded(call.store, project);
    return answerOnce(call, rules, () => {
      if (project.deletedAt !== null && !rules.inTrash) throw new Refusal(410, 'PROJECT_DELETED');
      checkRole(call.user, rules);
      return answer({ ...call, project });
    });
  });
}

/** For requests of which only a part is reserved for administrators. */
export function requireAdmin({ role }: UserRecord): void {
  if (role !== 'ADMIN') throw new Refusal(403, 'FORBIDDEN');
}

function signIn(call: Call, rules: SignedInRules): SignedInCall {
  const session = findSession(call.store, call.headers);
  if (session === undefined) throw new Refusal(401, 'UNAUTHORIZED');
  checkCsrfToken(session, call.method, call.headers['x-csrf-token']);
  const { user } = session;
  if (user.mustChangePassword && !rules.withTemporaryPassword) {
    throw new Refusal(403, 'PASSWORD_CHANGE_REQUIRED');
  }
  return { ...call, session, user, change: () => call.store.changeBy(user) };
}

function checkRole(user: UserRecord, rules: SignedInRules): void {
  if (rules.adminOnly) requireAdmin(user);
}

function openProject({ store, user, param }: SignedInCall): ProjectRecord {
  const project = found(store.records.projects.get(param('projectId')));
  if (project.companyId !== user.companyId) throw new Refusal(404, 'NOT_FOUND');
  if (project.withdrawnUserIds.includes(user.id)) throw new Refusal(403, 'FORBIDDEN');
  return project;
}

/**
 * Remembers only successful answers, so that a refused request can be retried with the same id and newer versions.
 */
function answerOnce(call: SignedInCall, rules: SignedInRules, answer: () => unknown): unknown {
  if (!rules.once) return answer();
  const body = call.read(z.looseObject({ requestId: z.string().optional() }));
  if (body.requestId === undefined) return answer();
  const { answeredRequests } = call.store.records;
  const key = `${call.user.id} ${body.requestId}`;
  const content = canonicalJson([call.path, body]);
  const known = answeredRequests.get(key);
  if (known !== undefined) {
    if (known.content !== content) throw new Refusal(409, 'IDEMPOTENCY_CONFLICT');
    return known.answer;
  }
  const first = answer();
  answeredRequests.set(key, { content, answer: first });
  return first;
}
