import { ApiError } from './ApiError.ts';
import type { ApiPath } from './apiPath.ts';
import { parseRetryAfter } from './parseRetryAfter.ts';

export interface ApiRequest extends Omit<RequestInit, 'credentials' | 'headers'> {
  readonly headers?: Readonly<Record<string, string>>;
  /** How long the server may take to begin its answer; for ever unless given. The rest may be slow to come. */
  readonly patienceMs?: number;
}

export interface ServerClient {
  /** Sends a request and gives the answer's JSON for a contract to read. Every refusal is an `ApiError`. */
  readonly apiFetch: (path: ApiPath, init?: ApiRequest) => Promise<unknown>;
  /** The full address, for what the browser loads itself: images, files, downloads. */
  readonly buildApiUrl: (path: ApiPath) => string;
  readonly setCsrfToken: (token: string) => void;
  readonly getCsrfToken: () => string;
  readonly origin: string;
  readonly credentials: RequestCredentials;
}

interface Surroundings {
  /** The server's origin; empty for the page's own. */
  readonly origin: string;
  /** Hears "nrv:unauthorized" and "nrv:project-deleted" before the request fails. */
  readonly events: EventTarget;
  readonly fetch: typeof globalThis.fetch;
}

// These answer 401 to somebody who isn't signed in yet; no session is lost by it.
const SIGN_IN_PATHS: readonly string[] = ['/auth/login', '/auth/register-company', '/auth/me'];

/** A client with a CSRF token of its own: the app makes one, a test one for each window. */
export function createServerClient({ origin: configuredOrigin, events, fetch }: Surroundings): ServerClient {
  const origin = configuredOrigin.replace(/\/+$/, '');
  const credentials = origin === '' ? 'same-origin' : 'include';
  let csrfToken = '';

  async function apiFetch(path: ApiPath, init: ApiRequest = {}): Promise<unknown> {
    const sentToken = csrfToken;
    const headers = new Headers({ 'Content-Type': 'application/json' });
    if (sentToken !== '') headers.set('X-CSRF-Token', sentToken);
    for (const [name, value] of Object.entries(init.headers ?? {})) headers.set(name, value);

    const { response, text } = await readWhole(buildApiUrl(path), { ...init, headers, credentials });
    if (response.ok) return JSON.parse(text);

    const error = readRefusal(response, text);
    const deletedProject = error.code === 'PROJECT_DELETED' ? projectOfPath(path) : undefined;
    if (error.status === 410 && deletedProject !== undefined) {
      events.dispatchEvent(new CustomEvent('nrv:project-deleted', { detail: { projectId: deletedProject } }));
    }
    // A late refusal of the last session says nothing about the one that has begun since.
    if (error.status === 401 && sentToken === csrfToken && !SIGN_IN_PATHS.includes(path)) {
      events.dispatchEvent(new Event('nrv:unauthorized'));
    }
    throw error;
  }

  /** An answer that breaks off half-way is none: whether the server did its work stays open. */
  async function readWhole(
    url: string,
    { patienceMs, signal, ...init }: RequestInit & Pick<ApiRequest, 'patienceMs'>,
  ): Promise<{ response: Response; text: string }> {
    const silence = new AbortController();
    const timer = patienceMs === undefined ? undefined : setTimeout(() => silence.abort(), patienceMs);
    try {
      const response = await fetch(url, {
        ...init,
        signal: signal ? AbortSignal.any([signal, silence.signal]) : silence.signal,
      });
      clearTimeout(timer);
      return { response, text: await response.text() };
    } catch {
      throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
    } finally {
      clearTimeout(timer);
    }
  }

  function buildApiUrl(path: ApiPath): string {
    if (path.startsWith('/api')) return origin + path;
    return `${origin}/api${path.startsWith('/') ? '' : '/'}${path}`;
  }

  return {
    apiFetch,
    buildApiUrl,
    setCsrfToken: (token) => {
      csrfToken = token;
    },
    getCsrfToken: () => csrfToken,
    origin,
    credentials,
  };
}

function readRefusal(response: Response, text: string): ApiError {
  const { status } = response;
  const isRateLimit = status === 429;
  const ownCode = readCode(text);
  return new ApiError(
    status,
    ownCode ?? (isRateLimit ? 'RATE_LIMITED' : 'SERVER_ERROR'),
    isRateLimit ? parseRetryAfter(response.headers.get('Retry-After')) : undefined,
    ownCode !== undefined,
  );
}

function readCode(text: string): string | undefined {
  try {
    const body: unknown = JSON.parse(text);
    const code = typeof body === 'object' && body !== null && 'code' in body ? body.code : undefined;
    return typeof code === 'string' ? code : undefined;
  } catch {
    return undefined; // A gateway's page, not the server's own refusal.
  }
}

function projectOfPath(path: string): string | undefined {
  return /^\/projects\/([0-9a-f-]{36})(?:[/?]|$)/.exec(path)?.[1];
}
