import { ApiError } from '../../core/api/ApiError.ts';
import type { ApiRequest } from '../../core/api/createServerClient.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { type OperationWire, parseOperationWire } from '../../core/contracts/operations.ts';
import { operationResourceKey } from '../queue/operationResourceKey.ts';
import { decodeBase64 } from '../vault/base64.ts';
import { PROJECT_ID, testId, testObject, testPackage, USER_ID } from './workFixtures.ts';

// Test helper: a minimal server that treats all records alike, and keeps every request for the test to check.

export const CREW: User = {
  id: USER_ID,
  login: 'crew',
  email: null,
  name: 'Jonas Beck',
  role: 'EMPLOYEE',
  languageMode: 'de',
  mustChangePassword: false,
  organizationId: testId('firm'),
  organizationName: 'Tiefbau Nord',
};
export const OTHER_CREW: User = { ...CREW, id: testId('mate'), login: 'mate', name: 'Oleg Markow' };

type Answer = () => unknown;
/** Replaces an answer. `carryOut` processes the request and returns the regular answer. */
type Fault = (carryOut: Answer) => unknown;

interface Item {
  version: number;
  value: unknown;
}

export interface TestServer {
  /** The user to whom the browser's session cookie belongs. */
  user: User;
  /** Every project has these cabinets. */
  cabinetIds: string[];
  readonly projectIds: Set<string>;
  /** "METHOD path" of every request, in order. */
  readonly requests: string[];
  /** Body of the latest request. */
  lastBody: string;
  /** The operations applied, in order. One that is wrongly applied twice appears twice. */
  readonly applied: OperationWire[];
  readonly items: Map<string, Item>;
  /** Applies a fault to the next requests whose path matches. */
  readonly injectFault: (path: RegExp, fault: Fault, times?: number) => void;
  readonly count: (path: RegExp) => number;
  readonly apiFetch: (path: string, init?: ApiRequest) => Promise<unknown>;
}

export function refuse(status: number, code?: string, retryAfterMs?: number): Fault {
  return () => {
    const isPause = status === 429;
    const filledIn = isPause ? 'RATE_LIMITED' : status === 0 ? 'NETWORK_ERROR' : 'SERVER_ERROR';
    throw new ApiError(
      status,
      code ?? filledIn,
      isPause ? (retryAfterMs ?? 15_000) : undefined,
      code !== undefined,
    );
  };
}

/** The server processes the request, but its answer is lost. */
export const loseAnswer: Fault = (carryOut) => {
  carryOut();
  throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
};

export function createTestServer(): TestServer {
  const faults: { readonly path: RegExp; readonly fault: Fault; times: number }[] = [];
  const results = new Map<string, { applied: true; appliedAt: string }>();
  let time = Date.now();

  const server: TestServer = {
    user: CREW,
    cabinetIds: [testId('kvz1'), testId('kvz2')],
    projectIds: new Set([PROJECT_ID]),
    requests: [],
    lastBody: '',
    applied: [],
    items: new Map(),
    injectFault: (path, fault, times = 1) => faults.push({ path, fault, times }),
    count: (path) => server.requests.filter((request) => path.test(request)).length,
    async apiFetch(path, init = {}) {
      const { method = 'GET', body, headers, signal } = init;
      server.requests.push(`${method} ${path}`);
      server.lastBody = typeof body === 'string' ? body : '';
      const carryOut = () => structuredClone(answer(path, body, headers));
      const disturbance = faults.find((fault) => fault.times > 0 && fault.path.test(path));
      await Promise.resolve();
      if (!disturbance) return carryOut();
      disturbance.times -= 1;
      const cancelled = new Promise((_, reject) => {
        signal?.addEventListener('abort', () => reject(new ApiError(0, 'NETWORK_ERROR', undefined, false)));
      });
      return await Promise.race([disturbance.fault(carryOut), cancelled]);
    },
  };

  function answer(path: string, body: unknown, headers: ApiRequest['headers']): unknown {
    if (path === '/auth/me')
      return { user: { ...server.user, offlineVerifiedAt: Date.now() }, csrfToken: 'token' };
    if (path === '/photos/settings') throw new ApiError(404, 'NOT_FOUND');
    if (path.startsWith('/projects?')) {
      return { items: [...server.projectIds].map((id) => ({ id })), total: server.projectIds.size };
    }
    const [, projectId = '', rest = ''] = /^\/projects\/([^/?]+)(.*)$/.exec(path) ?? [];
    if (!server.projectIds.has(projectId)) throw new ApiError(404, 'NOT_FOUND');
    if (rest === '') return { id: projectId };
    if (rest === '/lifecycle') return { deleted: false };
    if (rest.startsWith('/work?summary'))
      return { objectCounts: { Kvz: { total: server.cabinetIds.length } } };
    if (rest.startsWith('/work?page')) {
      return { objects: server.cabinetIds.map((id) => ({ id })), total: server.cabinetIds.length };
    }
    if (rest.startsWith('/offline/package'))
      return buildPackage(projectId, decodeURIComponent(rest).split('ids=')[1]);
    if (rest === '/offline/blocked') return {};
    const sent: unknown = typeof body === 'string' ? JSON.parse(body) : undefined;
    if (rest === '/offline/status') {
      const { operationIds } = sent as { operationIds: string[] };
      return { applied: operationIds.filter((id) => results.has(id)) };
    }
    if (rest === '/offline/batch') {
      return {
        results: (sent as { operations: unknown[] }).operations.map((wire) =>
          apply(parseOperationWire(wire)),
        ),
      };
    }
    if (rest === '/work-photos/upload') {
      const text = String(headers?.['X-Photo-Operation']).replaceAll('-', '+').replaceAll('_', '/');
      const wire = parseOperationWire(JSON.parse(new TextDecoder().decode(decodeBase64(text))));
      return { ...(apply(wire).result as object), photoId: wire.operationId, deliveryStatus: 'SYNCED' };
    }
    throw new ApiError(404, 'NOT_FOUND');
  }

  function apply(wire: OperationWire) {
    const { operationId, baseVersion, dependsOn, operationType, payload, userId } = wire;
    const known = results.get(operationId);
    if (known) return { operationId, status: 200, result: known };
    if (userId !== server.user.id) throw new ApiError(403, 'OFFLINE_ACCOUNT_MISMATCH');
    if (dependsOn.some((id) => !results.has(id))) {
      return { operationId, status: 409, code: 'OFFLINE_DEPENDENCY_PENDING' };
    }
    const resource = operationResourceKey(wire);
    const item = server.items.get(resource) ?? { version: 0, value: undefined };
    const hasVersion = !operationType.startsWith('PHOTO_') && operationType !== 'COMMENT';
    if (hasVersion && item.version !== baseVersion) return { operationId, status: 409, code: 'STALE_WRITE' };
    server.items.set(resource, { version: item.version + 1, value: payload });
    server.applied.push(wire);
    const result = { applied: true as const, appliedAt: tick() };
    results.set(operationId, result);
    return { operationId, status: 200, result };
  }

  function buildPackage(projectId: string, ids?: string) {
    const shown = server.cabinetIds.filter((id) => ids?.includes(id) ?? true);
    const issuedAt = tick();
    return {
      ...testPackage(
        shown.map((id) => {
          const codes = ['PIPES', 'GAS_STOPS'];
          const checklist = codes.map((code) => {
            const item = server.items.get(`${id}|KVZ_CHECKLIST|${code}`);
            const completed = (item?.value as { completed: boolean } | undefined)?.completed ?? false;
            return { item: { code }, completed, version: item?.version ?? 0 };
          });
          const count = server.items.get(`${id}|KVZ_CASSETTES`);
          const { installed: installedCassettes = 0 } = (count?.value ?? {}) as { installed?: number };
          const counts = { installedCassettes, cassetteVersion: count?.version ?? 0 };
          return [
            { ...testObject(id), id },
            { checklist, ...counts },
          ] as const;
        }),
      ),
      user: { id: server.user.id },
      project: { id: projectId },
      issuedAt,
    };
  }

  /** A strictly increasing time. */
  function tick(): string {
    time = Math.max(time + 1, Date.now());
    return new Date(time).toISOString();
  }

  return server;
}
