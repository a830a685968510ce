import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { ApiError } from './ApiError.ts';
import { apiPath } from './apiPath.ts';
import { createServerClient } from './createServerClient.ts';
import { LONG_REQUEST_TIMEOUT_MS } from './requestTimeout.ts';

const projectId = '3f1c9a52-0000-4000-8000-1234567890ab';

describe('buildApiUrl', () => {
  it.each([
    ['', 'same-origin', '/api/auth/me'],
    ['https://server.example//', 'include', 'https://server.example/api/auth/me'],
  ])('builds the full URL of a path for the origin %j', (origin, credentials, expected) => {
    const client = createServerClient({ origin, events: new EventTarget(), fetch });
    expect(client.buildApiUrl(apiPath`/auth/me`)).toBe(expected);
    expect(client.buildApiUrl(apiPath`auth/me`)).toBe(expected);
    expect(client.buildApiUrl(apiPath`/api/auth/me`)).toBe(expected);
    expect(client.credentials).toBe(credentials);
  });
});

describe('apiFetch', () => {
  it('sends the CSRF token as soon as it is known, and lets the caller override headers', async () => {
    const { client, fetch } = startClient(() => Response.json({ items: [] }));
    expect(await client.apiFetch(apiPath`/projects`)).toEqual({ items: [] });
    client.setCsrfToken('token-1');
    await client.apiFetch(apiPath`/photos`, {
      method: 'POST',
      body: new Uint8Array([1]),
      headers: { 'content-type': 'image/jpeg', 'X-Photo-Operation': '{}' },
    });
    const sent = fetch.mock.calls.map(([, init]) => Object.fromEntries(new Headers(init?.headers)));
    expect(sent).toEqual([
      { 'content-type': 'application/json' },
      { 'content-type': 'image/jpeg', 'x-csrf-token': 'token-1', 'x-photo-operation': '{}' },
    ]);
  });
});

it('apiFetch times out when the server stops sending, but not while an answer arrives slowly', async () => {
  vi.useFakeTimers();
  const { client } = startClient(
    (init) =>
      new Promise<Response>((_, reject) => {
        init?.signal?.addEventListener('abort', () => reject(new Error('Given up')));
      }),
  );
  const silent = failureOf(client.apiFetch(apiPath`/projects`, { timeoutMs: 1000 }));
  await vi.advanceTimersByTimeAsync(1000);
  expect(await silent).toMatchObject({ code: 'NETWORK_ERROR' });

  const { client: slow } = startClient((init) => slowAnswer(['{"items"', ':[', ']}'], 900, init?.signal));
  const answer = slow.apiFetch(apiPath`/projects`, { timeoutMs: 1000 });
  await vi.advanceTimersByTimeAsync(2700);
  expect(await answer).toEqual({ items: [] });

  const { client: stalled } = startClient((init) => slowAnswer(['{"items"', ':[]}'], 1100, init?.signal));
  const half = failureOf(stalled.apiFetch(apiPath`/projects`, { timeoutMs: 1000 }));
  await vi.advanceTimersByTimeAsync(2200);
  expect(await half).toMatchObject({ code: 'NETWORK_ERROR' });
  vi.useRealTimers();
});

it('apiFetch waits long for the answer to a large upload, but not for the rest of an answer that stalls', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const uploadMs = 10 * LONG_REQUEST_TIMEOUT_MS;
  const { client } = startClient(async (init) => {
    await new Promise((resolve) => setTimeout(resolve, uploadMs - 1));
    return slowAnswer(['{"id":1}'], uploadMs, init?.signal);
  });
  const onFailure = vi.fn();
  const upload = { method: 'POST', body: 'a large file', timeoutMs: uploadMs };
  void client.apiFetch(apiPath`/documents`, upload).catch(onFailure);
  await vi.advanceTimersByTimeAsync(uploadMs + LONG_REQUEST_TIMEOUT_MS - 2);
  expect(onFailure).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(onFailure).toHaveBeenCalledWith(expect.objectContaining({ code: 'NETWORK_ERROR' }));
});

describe('errors of apiFetch', () => {
  it.each([
    ['a refusal with a code', 409, '{"code":"STALE_WRITE"}', 'STALE_WRITE', true],
    ['the error page of a gateway', 502, '<html>', 'SERVER_ERROR', false],
    ['a refusal without a body', 403, '', 'SERVER_ERROR', false],
    ['a refusal without a code', 404, '{"code":null}', 'SERVER_ERROR', false],
    ['a refusal whose body is no object', 400, '"FORBIDDEN"', 'SERVER_ERROR', false],
    ['a file that a gateway refuses', 413, '<html>', 'UPLOAD_TOO_LARGE', false],
    ['a rate limit without a code', 429, '', 'RATE_LIMITED', false],
    ['a rate limit with a code', 429, '{"code":"TOO_MANY_LOGINS"}', 'TOO_MANY_LOGINS', true],
  ])('contain the status and error code of %s', async (_, status, body, code, hasOwnCode) => {
    const { client } = startClient(
      () => new Response(body, { status, headers: { 'Retry-After': status === 429 ? '30' : '' } }),
    );
    const error = await failureOf(client.apiFetch(apiPath`/projects`));
    expect(error).toBeInstanceOf(ApiError);
    expect(error).toMatchObject({ status, code, message: code, hasOwnCode });
    expect(error).toHaveProperty('retryAfterMs', status === 429 ? 30_000 : undefined);
  });

  it.each([
    ['no connection', () => Promise.reject(new TypeError('Failed to fetch'))],
    ['an answer that breaks off', () => brokenAnswer(200)],
    ['a refusal that breaks off', () => brokenAnswer(401)],
  ])('report %s as a missing answer', async (_, answer) => {
    const { client, heard } = startClient(answer);
    const error = await failureOf(client.apiFetch(apiPath`/projects`));
    expect(error).toMatchObject({ status: 0, code: 'NETWORK_ERROR' });
    expect(heard).toEqual([]);
  });

  it('are no missing answer if the application’s own code fails', async () => {
    const { client } = startClient(() => Response.json({}));
    const bug = new TypeError('AbortSignal.any is not a function');
    const onPart = () => {
      throw bug;
    };
    expect(await failureOf(client.apiFetch(apiPath`/projects`, { onPart }))).toBe(bug);
  });

  it('are no ApiError if a successful answer isn’t JSON', async () => {
    const { client } = startClient(() => new Response('fine'));
    expect(await failureOf(client.apiFetch(apiPath`/projects`))).not.toBeInstanceOf(ApiError);
  });
});

it.each([
  ['ZIP', 'PK\u0003\u0004', true],
  ['ZIP', '<html>PK</html>', false],
  ['PDF', '\n%PDF-1.7', true],
  ['PDF', '<html></html>', false],
] as const)(
  'a file of the type %s that begins with %j is accepted: %s',
  async (type, content, isAccepted) => {
    const { client } = startClient(() => new Response(content));
    const path = apiPath`/file`;
    for (const request of [client.fetchFile(path, type), client.fetchNamedFile(path, type, 'file')]) {
      if (isAccepted) expect(await (await request).text()).toBe(content);
      else expect(await failureOf(request)).toMatchObject({ status: 0, code: 'NETWORK_ERROR' });
    }
  },
);

describe('events of the client', () => {
  it.each([
    [apiPath`/projects/${projectId}/kvz`, 'PROJECT_DELETED', [projectId]],
    [apiPath`/projects/${projectId}?page=1`, 'PROJECT_DELETED', [projectId]],
    [apiPath`/projects/${projectId}`, 'PLAN_GONE', []],
    [apiPath`/projects/${projectId.toUpperCase()}`, 'PROJECT_DELETED', []],
    [apiPath`/project-trash`, 'PROJECT_DELETED', []],
  ])('410 from %s with the code %s reports the deleted projects %j', async (path, code, expected) => {
    const { client, heard } = startClient(() => Response.json({ code }, { status: 410 }));
    await failureOf(client.apiFetch(path));
    expect(heard).toEqual(expected);
  });

  it.each([
    [apiPath`/projects`, ['nrv:unauthorized']],
    [apiPath`/auth/logout`, ['nrv:unauthorized']],
    [apiPath`/auth/login`, []],
    [apiPath`/auth/register-company`, []],
    [apiPath`/auth/me`, []],
  ])('401 from %s raises %j', async (path, expected) => {
    const { client, heard } = startClient(() => new Response('', { status: 401 }));
    await failureOf(client.apiFetch(path));
    expect(heard).toEqual(expected);
  });

  it.each([
    [false, ['nrv:unauthorized']],
    [true, []],
  ])('401 for a file, with isQuiet %s, raises %j', async (isQuiet, expected) => {
    const { client, heard, fetch } = startClient(() =>
      Response.json({ code: 'UNAUTHORIZED' }, { status: 401 }),
    );
    client.setCsrfToken('token-1');
    const error = await failureOf(
      client.fetchFile(apiPath`/project-imports/template/excel`, 'ZIP', { isQuiet }),
    );
    expect(error).toMatchObject({ status: 401, code: 'UNAUTHORIZED' });
    expect(heard).toEqual(expected);
    expect(fetch.mock.calls[0]?.[1]?.headers).toBeUndefined();
  });

  it.each([
    [apiPath`/projects`, 2],
    [apiPath`/auth/me`, 2],
    // The service counts wrong passwords.
    [apiPath`/auth/login`, 1],
  ])('a single 401 from %s raises nothing after %i requests', async (path, requests) => {
    let isRefused = true;
    const { client, heard, fetch } = startClient(() => {
      const status = isRefused ? 401 : 200;
      isRefused = false;
      return Response.json({}, { status });
    });
    await client.apiFetch(path, { method: 'POST', body: '{}' }).catch(() => undefined);
    expect(heard).toEqual([]);
    expect(fetch).toHaveBeenCalledTimes(requests);
    expect(fetch.mock.lastCall?.[1]).toMatchObject({ method: 'POST', body: '{}' });
  });

  it('a late 401 for the previous session raises nothing', async () => {
    const { client, heard } = startClient(() => {
      client.setCsrfToken('new session');
      return new Response('', { status: 401 });
    });
    client.setCsrfToken('old session');
    expect(await failureOf(client.apiFetch(apiPath`/projects`))).toMatchObject({ status: 401 });
    expect(heard).toEqual([]);
  });
});

function startClient(answer: (init: RequestInit | undefined) => Response | Promise<Response>) {
  const events = new EventTarget();
  const heard: unknown[] = [];
  events.addEventListener('nrv:unauthorized', (event) => heard.push(event.type));
  events.addEventListener('nrv:project-deleted', (event) =>
    heard.push(event instanceof CustomEvent && event.detail.projectId),
  );
  const fetch = vi.fn<typeof globalThis.fetch>(async (_, init) => answer(init));
  return { client: createServerClient({ origin: '', events, fetch }), fetch, heard };
}

function brokenAnswer(status: number): Response {
  const body = new ReadableStream({
    start(controller) {
      controller.enqueue(new TextEncoder().encode('{"it'));
      controller.error(new TypeError('network error'));
    },
  });
  return new Response(body, { status });
}

function failureOf(request: Promise<unknown>): Promise<unknown> {
  return request.then(
    () => expect.fail('The request succeeded'),
    (error: unknown) => error,
  );
}

/** Creates an answer that begins immediately and sends a part after each delay, until the request is aborted. */
function slowAnswer(
  parts: readonly string[],
  pauseMs: number,
  signal: AbortSignal | null | undefined,
): Response {
  const body = new ReadableStream<Uint8Array>({
    start(controller) {
      signal?.addEventListener('abort', () => controller.error(new Error('Given up')));
      for (const [position, part] of parts.entries()) {
        setTimeout(
          () => {
            if (signal?.aborted) return;
            controller.enqueue(new TextEncoder().encode(part));
            if (position === parts.length - 1) controller.close();
          },
          (position + 1) * pauseMs,
        );
      }
    },
  });
  return new Response(body);
}
