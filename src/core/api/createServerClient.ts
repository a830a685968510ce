import { z } from 'zod';
import { lazySchema } from '../contracts/lazySchema.ts';
import { ApiError } from './ApiError.ts';
import type { ApiPath } from './apiPath.ts';
import { parseRetryAfter } from './parseRetryAfter.ts';
import { readDownloadFileName } from './readDownloadFileName.ts';
import { LONG_REQUEST_TIMEOUT_MS } from './requestTimeout.ts';

export interface ApiRequest extends Omit<RequestInit, 'credentials' | 'headers'> {
  readonly headers?: Readonly<Record<string, string>>;
  /**
   * Timeout for the start of the answer, and then for each further part of it, which is awaited for at most
   * `LONG_REQUEST_TIMEOUT_MS`. No timeout if absent.
   */
  readonly timeoutMs?: number;
  /** Called for each part of the answer that arrives. */
  readonly onPart?: () => void;
}

export interface FileRequest extends Pick<ApiRequest, 'signal' | 'timeoutMs'> {
  /**
   * Whether a 401 only reaches the caller, which shows an error of its own, and doesn't raise "nrv:unauthorized".
   */
  readonly isQuiet?: boolean;
}

/** Workbooks and KMZ files are ZIP files. */
export type FileType = 'ZIP' | 'PDF';

export interface ServerClient {
  /**
   * Sends a request and returns the JSON of the answer, which the caller validates. Throws an `ApiError` for every
   * refusal, but repeats the request once after a 401. A file is sent as the body, with headers that describe it.
   */
  readonly apiFetch: (path: ApiPath, init?: ApiRequest) => Promise<unknown>;
  /**
   * Downloads a file. Throws an `ApiError` if that fails, or if the answer isn't of this type: it may be the page of a
   * hotspot or gateway.
   */
  readonly fetchFile: (path: ApiPath, type: FileType, request?: FileRequest) => Promise<Blob>;
  /**
   * Like `fetchFile`, but returns the file under the name that the server sends; `name` is the fallback. A refusal
   * only reaches the caller and raises neither "nrv:unauthorized" nor "nrv:project-deleted".
   */
  readonly fetchNamedFile: (
    path: ApiPath,
    type: FileType,
    name: string,
    request?: Pick<ApiRequest, 'signal' | 'timeoutMs'>,
  ) => Promise<File>;
  /** Returns the full URL for requests that the browser makes itself: images, files, downloads. */
  readonly buildApiUrl: (path: ApiPath) => string;
  readonly setCsrfToken: (token: string) => void;
  readonly getCsrfToken: () => string;
  readonly origin: string;
  readonly credentials: RequestCredentials;
}

interface Dependencies {
  /** The server's origin; empty if it is the page's own. */
  readonly origin: string;
  /**
   * Receives "nrv:unauthorized" and "nrv:project-deleted" before the request fails, "nrv:no-answer" when the server
   * seems unreachable, and "nrv:late-answer" when its answer was only slow.
   */
  readonly events: EventTarget;
  readonly fetch: typeof globalThis.fetch;
}

/** The content of a successful answer, or the text of a refusal. */
type WholeAnswer<Content> = { readonly response: Response } & (
  | { readonly content: Content }
  | { readonly text: string }
);

/** A read that is pending for this long raises "nrv:no-answer". */
const LONG_WAIT_MS = 2_000;

// A 401 from these paths means that the entered data is wrong, not that a session has ended.
const SIGN_IN_PATHS: readonly string[] = ['/auth/login', '/auth/register-company'];

/**
 * Creates a client with a separate CSRF token. The app has one client, a test has one for each simulated window.
 */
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
      tellNoAnswer(path); // The answer of a hotspot, not of the server.
      throw failure;
    }
  }

  async function fetchFile(
    path: ApiPath,
    type: FileType,
    { isQuiet = false, ...init }: FileRequest = {},
  ): Promise<Blob> {
    return requireType(await ask(path, init, (response) => response.blob(), isQuiet), type);
  }

  async function fetchNamedFile(
    path: ApiPath,
    type: FileType,
    name: string,
    request: Pick<ApiRequest, 'signal' | 'timeoutMs'> = {},
  ): Promise<File> {
    const answer = await readWhole(buildApiUrl(path), { ...request, credentials }, (response) =>
      response.blob(),
    );
    if (!('content' in answer)) throw readRefusal(answer.response, answer.text);
    const { response } = answer;
    const content = await requireType(answer.content, type);
    const fileName = readDownloadFileName(response.headers.get('Content-Disposition'), name);
    return new File([content], fileName, { type: content.type });
  }

  async function ask<Content>(
    path: ApiPath,
    init: RequestInit & Pick<ApiRequest, 'timeoutMs' | 'onPart'>,
    read: (response: Response) => Promise<Content>,
    isQuiet = false,
  ): Promise<Content> {
    const sentToken = csrfToken;
    // A late 401 for the previous session doesn't concern the session that has begun since.
    const isSessionRefused = ({ response }: WholeAnswer<Content>) =>
      response.status === 401 && sentToken === csrfToken && !SIGN_IN_PATHS.includes(path);
    const send = () => readWhole(buildApiUrl(path), { ...init, credentials }, read);
    let answer = await send();
    // Gateways sometimes refuse a valid session once. Ending it would interrupt the user's work.
    if (isSessionRefused(answer)) answer = await send();
    if ('content' in answer) return answer.content;

    const error = readRefusal(answer.response, answer.text);
    const deletedProject = error.code === 'PROJECT_DELETED' ? projectOfPath(path) : undefined;
    if (error.status === 410 && deletedProject !== undefined) {
      events.dispatchEvent(new CustomEvent('nrv:project-deleted', { detail: { projectId: deletedProject } }));
    }
    // The session check itself is handled by its callers.
    if (isSessionRefused(answer) && !isQuiet && path !== '/auth/me') {
      events.dispatchEvent(new Event('nrv:unauthorized'));
    }
    throw error;
  }

  /**
   * Sends a request and reads the whole answer with `read`, which must only call the browser's own functions. An
   * answer that breaks off counts as lost, since it doesn't show whether the server has done its work.
   */
  async function readWhole<Content>(
    url: string,
    { timeoutMs, onPart, signal, ...init }: RequestInit & Pick<ApiRequest, 'timeoutMs' | 'onPart'>,
    read: (response: Response) => Promise<Content>,
  ): Promise<WholeAnswer<Content>> {
    // Safari before 17.4 lacks `AbortSignal.any`, which would join the signal and the timeout.
    const stop = new AbortController();
    const abort = () => stop.abort();
    if (signal?.aborted) abort();
    signal?.addEventListener('abort', abort);
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restartTimer = (mostMs = Number.POSITIVE_INFINITY) => {
      clearTimeout(timer);
      if (timeoutMs !== undefined) timer = setTimeout(abort, Math.min(timeoutMs, mostMs));
    };
    restartTimer();
    // `LONG_WAIT_MS` doesn't apply to requests with a body: an upload may take long on a weak connection.
    let isLate = false;
    const longWait = init.body
      ? undefined
      : setTimeout(() => {
          isLate = true;
          tellNoAnswer(url);
        }, LONG_WAIT_MS);
    /** Reports failures as a missing answer. Only for the browser's own functions, so that bugs stay recognizable. */
    const orNoAnswer = async <Result>(step: Promise<Result>): Promise<Result> => {
      try {
        return await step;
      } catch {
        if (!signal?.aborted) tellNoAnswer(url);
        throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
      }
    };
    try {
      // Without 'no-store', Chromium delays a read until an identical one is answered, since it might cache the answer.
      const response = await orNoAnswer(fetch(url, { ...init, signal: stop.signal, cache: 'no-store' }));
      clearTimeout(longWait);
      if (response.status >= 500) tellNoAnswer(url);
      else if (isLate) events.dispatchEvent(new Event('nrv:late-answer'));
      const watching = watchParts(response.clone(), () => {
        // The timeout of a large upload is much longer, but the upload is over once the answer begins.
        restartTimer(LONG_REQUEST_TIMEOUT_MS);
        onPart?.();
      });
      const reading: Promise<WholeAnswer<Content>> = response.ok
        ? read(response).then((content) => ({ response, content }))
        : response.text().then((text) => ({ response, text }));
      const [answer] = await Promise.all([orNoAnswer(reading), watching]);
      return answer;
    } finally {
      signal?.removeEventListener('abort', abort);
      clearTimeout(timer);
      clearTimeout(longWait);
    }
  }

  /** Triggers a check of the session. That check ("/auth/me") must not trigger another one. */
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

const signatures: Readonly<Record<FileType, RegExp>> = { ZIP: /^PK/, PDF: /%PDF/ };

async function requireType(content: Blob, type: FileType): Promise<Blob> {
  if (signatures[type].test(await content.slice(0, 1024).text())) return content;
  throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
}

/**
 * Calls `onPart` when the response begins and for each part of its body. Reads a copy, since Chromium cancels a
 * request if a script reads the original response in parts.
 */
async function watchParts(copy: Response, onPart: () => void): Promise<void> {
  onPart();
  const reader = copy.body?.getReader();
  const hasPart = () =>
    reader?.read().then(
      ({ done }) => !done,
      () => false, // `readWhole` also reads the original response, and reports the failure.
    );
  while (await hasPart()) onPart();
}

/**
 * Error codes for answers that contain none. Such answers may come from the web server in front of the service,
 * which has its own limits for uploads and requests.
 */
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
    return {}; // The error page of a gateway, not a refusal by the server.
  }
}

function projectOfPath(path: string): string | undefined {
  return /^\/projects\/([0-9a-f-]{36})(?:[/?]|$)/.exec(path)?.[1];
}
