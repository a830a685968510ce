import { z } from 'zod';
import { lazySchema } from '../contracts/lazySchema.ts';
import { ApiError } from './ApiError.ts';
import type { ApiPath } from './apiPath.ts';
import { parseRetryAfter } from './parseRetryAfter.ts';
import { readDownloadFileName } from './readDownloadFileName.ts';

export interface ApiRequest extends Omit<RequestInit, 'credentials' | 'headers'> {
  readonly headers?: Readonly<Record<string, string>>;
  /** How long the server may take to begin its answer, and then for each further part of it; for ever unless given. */
  readonly timeoutMs?: number;
  /** Called for each part of the answer that arrives. */
  readonly onPart?: () => void;
}

export interface FileRequest extends Pick<ApiRequest, 'signal' | 'timeoutMs'> {
  /** A refused sign-in is told to the caller alone, who has a word for any failure. */
  readonly isQuiet?: boolean;
}

export interface ServerClient {
  /**
   * Sends a request and gives the answer's JSON for a contract to read. Every refusal is an `ApiError`. A file goes up as
   * the body, with the headers that name it.
   */
  readonly apiFetch: (path: ApiPath, init?: ApiRequest) => Promise<unknown>;
  /** Brings a file down. Fails as `apiFetch` does. */
  readonly fetchFile: (path: ApiPath, request?: FileRequest) => Promise<Blob>;
  /**
   * Brings a file down with the name that the server gives it, else with this one. A failure is told to the caller alone.
   */
  readonly fetchNamedFile: (
    path: ApiPath,
    name: string,
    request?: Pick<ApiRequest, 'signal' | 'timeoutMs'>,
  ) => Promise<File>;
  /** The full address, for what the browser loads itself: images, files, downloads. */
  readonly buildApiUrl: (path: ApiPath) => string;
  readonly setCsrfToken: (token: string) => void;
  readonly getCsrfToken: () => string;
  readonly origin: string;
  readonly credentials: RequestCredentials;
}

interface Dependencies {
  /** The server's origin; empty for the page's own. */
  readonly origin: string;
  /**
   * Hears "nrv:unauthorized" and "nrv:project-deleted" before the request fails, "nrv:no-answer" when the server seems to
   * be away, and "nrv:late-answer" when it only took its time.
   */
  readonly events: EventTarget;
  readonly fetch: typeof globalThis.fetch;
}

/** A read that has waited for so long may wait in vain. */
const LONG_WAIT_MS = 2_000;

// These answer 401 to somebody who isn't signed in yet; no session is lost by it.
const SIGN_IN_PATHS: readonly string[] = ['/auth/login', '/auth/register-company', '/auth/me'];

/** A client with a CSRF token of its own: the app makes one, a test one for each window. */
export function createServerClient({ origin: configuredOrigin, events, fetch }: Dependencies): ServerClient {
  const origin = configuredOrigin.replace(/\/+$/, '');
  const credentials = origin === '' ? 'same-origin' : 'include';
  let csrfToken = '';

  async function apiFetch(path: ApiPath, init: ApiRequest = {}): Promise<unknown> {
    const headers = new Headers({ 'Content-Type': 'application/json' });
    if (csrfToken !== '') headers.set('X-CSRF-Token', csrfToken);
    for (const [name, value] of Object.entries(init.headers ?? {})) headers.set(name, value);
    const text = await ask(path, { ...init, headers }, (response) => response.text());
    try {
      return JSON.parse(text);
    } catch (failure) {
      tellNoAnswer(path); // A hotspot has answered in the server's place.
      throw failure;
    }
  }

  function fetchFile(path: ApiPath, { isQuiet = false, ...init }: FileRequest = {}): Promise<Blob> {
    return ask(path, init, (response) => response.blob(), isQuiet);
  }

  async function fetchNamedFile(
    path: ApiPath,
    name: string,
    request: Pick<ApiRequest, 'signal' | 'timeoutMs'> = {},
  ): Promise<File> {
    const answer = await readWhole(buildApiUrl(path), { ...request, credentials }, async (response) => {
      const content = await response.blob();
      const fileName = readDownloadFileName(response.headers.get('Content-Disposition'), name);
      return new File([content], fileName, { type: content.type });
    });
    if ('content' in answer) return answer.content;
    throw readRefusal(answer.response, answer.text);
  }

  async function ask<Content>(
    path: ApiPath,
    init: RequestInit & Pick<ApiRequest, 'timeoutMs' | 'onPart'>,
    read: (response: Response) => Promise<Content>,
    isQuiet = false,
  ): Promise<Content> {
    const sentToken = csrfToken;
    const answer = await readWhole(buildApiUrl(path), { ...init, credentials }, read);
    if ('content' in answer) return answer.content;

    const error = readRefusal(answer.response, answer.text);
    const deletedProject = error.code === 'PROJECT_DELETED' ? projectOfPath(path) : undefined;
    if (error.status === 410 && deletedProject !== undefined) {
      events.dispatchEvent(new CustomEvent('nrv:project-deleted', { detail: { projectId: deletedProject } }));
    }
    // A late refusal of the last session says nothing about the one that has begun since.
    const isLate = sentToken !== csrfToken;
    if (error.status === 401 && !isLate && !isQuiet && !SIGN_IN_PATHS.includes(path)) {
      events.dispatchEvent(new Event('nrv:unauthorized'));
    }
    throw error;
  }

  /** An answer that breaks off half-way is none: whether the server did its work stays open. */
  async function readWhole<Content>(
    url: string,
    { timeoutMs, onPart, signal, ...init }: RequestInit & Pick<ApiRequest, 'timeoutMs' | 'onPart'>,
    read: (response: Response) => Promise<Content>,
  ): Promise<{ content: Content } | { response: Response; text: string }> {
    const silence = new AbortController();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restartTimer = () => {
      clearTimeout(timer);
      if (timeoutMs !== undefined) timer = setTimeout(() => silence.abort(), timeoutMs);
    };
    restartTimer();
    // What goes up may take its time on a weak line.
    let isLate = false;
    const longWait = init.body
      ? undefined
      : setTimeout(() => {
          isLate = true;
          tellNoAnswer(url);
        }, LONG_WAIT_MS);
    try {
      const response = await fetch(url, {
        ...init,
        signal: signal ? AbortSignal.any([signal, silence.signal]) : silence.signal,
      });
      clearTimeout(longWait);
      if (response.status >= 500) tellNoAnswer(url);
      else if (isLate) events.dispatchEvent(new Event('nrv:late-answer'));
      const watching = watchParts(response.clone(), () => {
        restartTimer();
        onPart?.();
      });
      const reading = response.ok
        ? read(response).then((content) => ({ content }))
        : response.text().then((text) => ({ response, text }));
      const [answer] = await Promise.all([reading, watching]);
      return answer;
    } catch {
      if (!signal?.aborted) tellNoAnswer(url);
      throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
    } finally {
      clearTimeout(timer);
      clearTimeout(longWait);
    }
  }

  /** The check of the session, which follows, speaks for itself. */
  function tellNoAnswer(address: string): void {
    if (!address.endsWith('/auth/me')) events.dispatchEvent(new Event('nrv:no-answer'));
  }

  function buildApiUrl(path: ApiPath): string {
    if (path.startsWith('/api')) return origin + path;
    return `${origin}/api${path.startsWith('/') ? '' : '/'}${path}`;
  }

  return {
    apiFetch,
    fetchFile,
    fetchNamedFile,
    buildApiUrl,
    setCsrfToken: (token) => {
      csrfToken = token;
    },
    getCsrfToken: () => csrfToken,
    origin,
    credentials,
  };
}

/**
 * Calls `onPart` when the response begins and for each part of its body. Takes a copy of the response, since Chromium
 * cancels a request whose own body a script reads in parts.
 */
async function watchParts(copy: Response, onPart: () => void): Promise<void> {
  onPart();
  const reader = copy.body?.getReader();
  while (reader && !(await reader.read()).done) onPart();
}

/** What a status says by itself. The web server before the service has limits of its own for what is sent. */
const silentRefusals: Readonly<Record<number, string>> = { 413: 'UPLOAD_TOO_LARGE', 429: 'RATE_LIMITED' };

function readRefusal(response: Response, text: string): ApiError {
  const { status } = response;
  const { code: ownCode, message: ownMessage } = readBody(text);
  return new ApiError(
    status,
    ownCode ?? silentRefusals[status] ?? 'SERVER_ERROR',
    status === 429 ? parseRetryAfter(response.headers.get('Retry-After')) : undefined,
    ownCode !== undefined,
    ownMessage,
  );
}

const RefusalBody = lazySchema(() =>
  z.object({
    code: z.string().optional().catch(undefined),
    message: z.string().optional().catch(undefined),
  }),
);

function readBody(text: string): z.output<typeof RefusalBody> {
  try {
    return RefusalBody.parse(JSON.parse(text));
  } catch {
    return {}; // A gateway's page, not the server's own refusal.
  }
}

function projectOfPath(path: string): string | undefined {
  return /^\/projects\/([0-9a-f-]{36})(?:[/?]|$)/.exec(path)?.[1];
}
