import { QueryClient } from '@tanstack/react-query';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { z } from 'zod';
import type { VersionInput } from '../contracts/fields.ts';
import type { KvzCommentInput } from '../contracts/kvz.ts';
import { wait } from '../platform/wait.ts';
import { ApiError } from './ApiError.ts';
import { apiPath, joinPaths } from './apiPath.ts';
import { searchAllIn, searchChange } from './findWritten.ts';
import { lateRecords } from './lateRecords.ts';
import { queryKeys } from './queryKeys.ts';
import { readQuery } from './readQuery.ts';
import { reportFailedWrite } from './reportFailedWrite.ts';
import { LONG_REQUEST_TIMEOUT_MS, REQUEST_TIMEOUT_MS } from './requestTimeout.ts';
import { type EmptyInput, type ServerWrite, serverWrite } from './serverWrite.ts';
import { explainMissing, findLostWrite, forgetFound, settleWrite } from './settleWrite.ts';

type Name = { name: string; version: number };
type RequestInput = { name: string; requestId: string };
const path = apiPath`/projects/p`;
const projectQuery = readQuery(
  queryKeys.project('p'),
  path,
  z.object({ name: z.string(), version: z.number() }),
);
const rename = (name: string, version: number) =>
  serverWrite<Name>('PATCH', path, { name, version }, searchChange(projectQuery));
const lost = new ApiError(0, 'NETWORK_ERROR', undefined, false);

/** A server with one project. `line` lists the faults that the next requests meet, in order. */
function makeServer() {
  const project: Name = { name: 'Alt', version: 1 };
  const line: ('LOSE_ANSWER' | 'HANG_UP')[] = [];
  const sent: unknown[] = [];
  const pass = (carryOut: () => unknown) => {
    const fault = line.shift();
    const answer = fault === 'HANG_UP' ? undefined : carryOut();
    if (fault) throw lost;
    return answer;
  };
  vi.spyOn(globalThis, 'fetch').mockImplementation(
    async () => pass(() => Response.json(project)) as Response,
  );
  const cache = new QueryClient();
  const send = async ({ body }: ServerWrite) => {
    sent.push(body);
    return pass(() => {
      if (body.version !== project.version) throw new ApiError(409, 'STALE_WRITE');
      return Object.assign(project, { name: String(body.name).trim(), version: project.version + 1 });
    });
  };
  return { project, line, sent, cache, write: (what: ServerWrite) => settleWrite(cache, what, send) };
}

it('returns the stored record if the answer to a change was lost', async () => {
  const { line, sent, write } = makeServer();
  line.push('LOSE_ANSWER');
  expect(await write(rename(' Neu ', 1))).toMatchObject({ name: 'Neu', version: 2 });
  expect(sent).toHaveLength(1);
});

it('finds the stored record even if a screen was already refetching it when the change was sent', async () => {
  const { cache, line, write } = makeServer();
  await cache.prefetchQuery(projectQuery);
  vi.mocked(fetch).mockImplementationOnce(async () => {
    await wait(50);
    return Response.json({ name: 'Alt', version: 1 });
  });
  const refetched = cache.fetchQuery(projectQuery);
  line.push('LOSE_ANSWER');
  expect(await write(rename('Neu', 1))).toMatchObject({ name: 'Neu' });
  expect(await refetched).toMatchObject({ name: 'Neu' });
});

it('throws 503 if nothing was stored, and leaves it to the user to send the change again', async () => {
  const { line, sent, write } = makeServer();
  line.push('HANG_UP');
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 503 });
  expect(sent).toHaveLength(1);
  expect(await write(rename('Neu', 1))).toMatchObject({ name: 'Neu' });
});

describe('a write whose connection breaks', () => {
  /** The connection breaks after `brokenMs`. */
  function breakOff(outcome: ServerWrite['outcome'], timeoutMs: number, brokenMs: number) {
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const write = serverWrite<EmptyInput>('POST', path, {}, outcome, { timeoutMs });
    const cache = new QueryClient();
    const send = vi.fn(async (): Promise<unknown> => {
      vi.setSystemTime(Date.now() + brokenMs);
      throw lost;
    });
    return { write, cache, send, settled: settleWrite(cache, write, send) };
  }

  it.each([
    ['NOT_CONFIRMED', 'long work that may have begun', LONG_REQUEST_TIMEOUT_MS, 2_000],
    ['NOT_STORED', 'long work that can’t have begun', LONG_REQUEST_TIMEOUT_MS, 50],
    ['NOT_STORED', 'an upload that can’t have arrived', LONG_REQUEST_TIMEOUT_MS + 60_000, 2_000],
    ['NOT_CONFIRMED', 'an upload that has arrived', LONG_REQUEST_TIMEOUT_MS + 60_000, 62_000],
    ['NOT_STORED', 'a short write', REQUEST_TIMEOUT_MS, 2_000],
  ])('fails with %s if it is %s', async (code, _, timeoutMs, brokenMs) => {
    const { settled } = breakOff(async () => async () => undefined, timeoutMs, brokenMs);
    await expect(settled).rejects.toMatchObject({ code });
  });

  it('is sent again later if it is repeatable, even if its work takes long', async () => {
    const { write, cache, send, settled } = breakOff('repeatable', LONG_REQUEST_TIMEOUT_MS, 2_000);
    await expect(settled).rejects.toMatchObject({ status: 0 });
    send.mockImplementation(async () => 'checked');
    expect(await findLostWrite(cache, write, send)).toBe('checked');
  });
});

it('doesn’t send a change again while its outcome is unknown', async () => {
  const { line, sent, write } = makeServer();
  line.push('LOSE_ANSWER', 'HANG_UP', 'HANG_UP');
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 0 });
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 0 });
  expect(await write(rename('Neu', 1))).toMatchObject({ name: 'Neu', version: 2 });
  expect(sent).toHaveLength(1);
});

it('continues from the user’s own lost change, but still reports a conflict with a colleague’s', async () => {
  const { project, line, write } = makeServer();
  line.push('LOSE_ANSWER', 'HANG_UP');
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 0 });
  expect(await write(rename('Neuer', 1))).toMatchObject({ name: 'Neuer', version: 3 });
  line.push('HANG_UP', 'HANG_UP');
  await expect(write(rename('Am neuesten', 3))).rejects.toMatchObject({ status: 0 });
  Object.assign(project, { name: 'Von Oleg', version: 4 });
  await expect(write(rename('Am neuesten', 3))).rejects.toMatchObject({ code: 'STALE_WRITE' });
});

it('never treats a write as a repeat of an earlier one that contained another secret', async () => {
  const login = (password: string) =>
    serverWrite<{ login: string; password: string }>(
      'POST',
      path,
      { login: 'lena', password },
      async () => search,
    );
  const search = vi.fn(async () => 'found').mockRejectedValueOnce(lost);
  const cache = new QueryClient();
  await expect(settleWrite(cache, login('first'), () => Promise.reject(lost))).rejects.toMatchObject({
    status: 0,
  });
  expect(await settleWrite(cache, login('second'), async () => 'stored')).toBe('stored');
  expect(await settleWrite(cache, login('first'), async () => 'stored twice')).toBe('found');
});

it('keeps the request id of a creation until its outcome is known', async () => {
  const create = (name: string, requestId: string) =>
    serverWrite<RequestInput>('POST', path, { name, requestId }, async () => async () => undefined);
  const failed = new ApiError(500, 'SERVER_ERROR');
  const send = vi.fn(async ({ body }: ServerWrite): Promise<unknown> => body.requestId);
  send.mockRejectedValueOnce(failed);
  const cache = new QueryClient();
  await expect(settleWrite(cache, create('Nord', 'a'), send)).rejects.toBe(failed);
  expect(await settleWrite(cache, create('Süd', 'b'), send)).toBe('b');
  expect(await settleWrite(cache, create('Nord', 'c'), send)).toBe('a');
  expect(await settleWrite(cache, create('Nord', 'd'), send)).toBe('d');
});

it('keeps the idempotency key of a creation until its outcome is known', async () => {
  const create = (idempotencyKey: string) =>
    serverWrite<{ idempotencyKey: string }>(
      'POST',
      path,
      { idempotencyKey },
      async () => async () => undefined,
    );
  const send = vi.fn(async ({ body }: ServerWrite): Promise<unknown> => body.idempotencyKey);
  send.mockRejectedValueOnce(lost);
  const cache = new QueryClient();
  await expect(settleWrite(cache, create('a'), send)).rejects.toMatchObject({ status: 503 });
  expect(await settleWrite(cache, create('b'), send)).toBe('a');
  expect(await settleWrite(cache, create('c'), send)).toBe('c');
});

it('removes the note about a failed write when it succeeds with another idempotency key', async () => {
  const apply = (idempotencyKey: string) =>
    serverWrite<{ idempotencyKey: string }>('POST', path, { idempotencyKey }, 'repeatable');
  const cache = new QueryClient();
  const note = { userId: undefined, found: [], pages: ['/'] };
  await reportFailedWrite(cache, apply('a'), new ApiError(500, 'SERVER_ERROR'), note);
  expect(lateRecords.list()).toHaveLength(1);
  await settleWrite(cache, apply('b'), async () => 'applied');
  expect(lateRecords.list()).toEqual([]);
});

it('sends a creation even if the earlier list can’t be read, but not if the server is unreachable', async () => {
  const refusal = { code: 'UNAUTHORIZED' };
  const answers = {
    list: new Response('<html>', { status: 502 }),
    session: Response.json(refusal, { status: 401 }),
  };
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) =>
    (String(address).endsWith('/auth/me') ? answers.session : answers.list).clone(),
  );
  const list = readQuery(queryKeys.project('list'), path, z.array(z.object({ id: z.string() })));
  const outcome = searchAllIn(list, () => true);
  const create = serverWrite<RequestInput>('POST', path, { name: 'Nord', requestId: 'a' }, outcome);
  const send = vi.fn(async () => 'stored');
  expect(await settleWrite(new QueryClient(), create, send)).toBe('stored');
  answers.session = answers.list;
  await expect(settleWrite(new QueryClient(), create, send)).rejects.toMatchObject({ status: 502 });
  expect(send).toHaveBeenCalledTimes(1);
});

it('doesn’t report a creation as not stored if it can’t be searched for', async () => {
  const create = serverWrite<RequestInput>(
    'POST',
    path,
    { name: 'Nord', requestId: 'a' },
    async () => undefined,
  );
  const cache = new QueryClient();
  await expect(settleWrite(cache, create, () => Promise.reject(lost))).rejects.toMatchObject({ status: 0 });
  expect(explainMissing(cache, create, true)).toBeUndefined();
});

it('finds a stored creation even if the first request for the earlier list was lost', async () => {
  const stored: { id: string }[] = [];
  const faults = [new TypeError('Failed to fetch')];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) => {
    if (String(address).endsWith('/auth/me')) return Response.json({ code: 'UNAUTHORIZED' }, { status: 401 });
    const fault = faults.pop();
    if (fault) throw fault;
    return Response.json(stored);
  });
  const list = readQuery(queryKeys.project('list'), path, z.array(z.object({ id: z.string() })));
  const create = serverWrite<RequestInput>(
    'POST',
    path,
    { name: 'Nord', requestId: 'a' },
    searchAllIn(list, () => true),
  );
  const send = async () => {
    stored.push({ id: 'nord' });
    throw lost;
  };
  expect(await settleWrite(new QueryClient(), create, send)).toEqual({ id: 'nord' });
});

it('reports a write as not saved if the check before it gets no answer', async () => {
  const cache = new QueryClient();
  const body = { name: 'HK 1', version: 4 };
  const write = serverWrite<Name>('PATCH', apiPath`/projects/p`, body, async () => async () => undefined, {
    checkBefore: () => Promise.reject(lost),
  });
  const send = vi.fn();
  await expect(settleWrite(cache, write, send)).rejects.toMatchObject({ status: 0 });
  expect(explainMissing(cache, write, false)).toMatchObject({ code: 'NOT_STORED' });
  expect(send).not.toHaveBeenCalled();
});

it('continues from the version that a lost save of a whole plan led to, and never reuses the id of that save', async () => {
  const workspace = apiPath`/projects/p/planning-workspace/MUFFE/m/save`;
  const search = vi.fn(async (): Promise<unknown> => ({ version: 7 })).mockRejectedValueOnce(lost);
  const save = (name: string, requestId: string) =>
    serverWrite<Name & RequestInput>('POST', workspace, { name, version: 4, requestId }, async () => search, {
      versionOf: workspace,
      readVersion: (answer) => Object(answer).version,
    });
  const cache = new QueryClient();
  const send = vi.fn(async ({ body }: ServerWrite): Promise<unknown> => body).mockRejectedValueOnce(lost);
  await expect(settleWrite(cache, save('HK 1', 'a'), send)).rejects.toMatchObject({ status: 0 });
  expect(await settleWrite(cache, save('HK 2', 'b'), send)).toMatchObject({ name: 'HK 2', version: 7 });
  // The first splice has been removed since, and the user saves it again.
  search.mockResolvedValue(undefined);
  expect(await settleWrite(cache, save('HK 1', 'c'), send)).toMatchObject({ name: 'HK 1', requestId: 'c' });
});

it('continues from the user’s own lost change to the same record, but not from the previous user’s', async () => {
  const bundle = apiPath`/projects/p/bundles/b`;
  const remove = (place: string) =>
    serverWrite<VersionInput>(
      'DELETE',
      joinPaths(bundle, apiPath`/places/${place}`),
      { version: 4 },
      async () => search,
      {
        versionOf: bundle,
      },
    );
  const search = vi.fn(async () => 'gone');
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const send = vi.fn(async ({ body }: ServerWrite): Promise<unknown> => body);
  async function lose(place: string) {
    send.mockRejectedValueOnce(lost);
    search.mockRejectedValueOnce(lost);
    await expect(settleWrite(cache, remove(place), send)).rejects.toMatchObject({ status: 0 });
  }
  signIn('Jonas');
  await lose('a');
  expect(await settleWrite(cache, remove('b'), send)).toEqual({ version: 5 });
  // The screen still shows the first removal as failed, and learns now that it is stored.
  expect(await findLostWrite(cache, remove('a'))).toBe('gone');
  forgetFound(cache, remove('a'));
  await lose('c');
  signIn('Oleg');
  expect(await settleWrite(cache, remove('b'), send)).toEqual({ version: 4 });
});

it('sends a change again if the save before it didn’t raise the version, but never over a colleague’s change', async () => {
  const project = { name: 'Alt', version: 4 };
  const sent: unknown[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (_address, init) => {
    const { name, version }: Name = JSON.parse(String(init?.body));
    sent.push(version);
    if (version !== project.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    if (name !== project.name) Object.assign(project, { name, version: version + 1 });
    return Response.json(project);
  });
  const cache = new QueryClient();
  await settleWrite(cache, rename('Alt', 4));
  expect(await settleWrite(cache, rename('Neu', 5))).toEqual({ name: 'Neu', version: 5 });
  expect(sent).toEqual([4, 5, 4]);
  Object.assign(project, { name: 'Von Oleg', version: 6 });
  await expect(settleWrite(cache, rename('Neuer', 5))).rejects.toMatchObject({ code: 'STALE_WRITE' });
  expect(project.name).toBe('Von Oleg');
});

it('counts a removal as done if the repeated request finds nothing to remove', async () => {
  const send = vi.fn();
  send.mockRejectedValueOnce(lost).mockRejectedValueOnce(new ApiError(404, 'NOT_FOUND'));
  expect(
    await settleWrite(new QueryClient(), serverWrite<EmptyInput>('DELETE', path, {}, 'repeatable'), send),
  ).toEqual({});
});

const comment = serverWrite<KvzCommentInput>('POST', path, { text: 'Nass', itemCode: null }, 'repeatable');

it('doesn’t send a write if another user signs in first', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const send = vi.fn(async () => 'stored');
  signIn('Jonas');
  const creation = settleWrite(cache, { ...comment, outcome: async () => void signIn('Oleg') }, send);
  await expect(creation).rejects.toMatchObject({ status: 401 });
  expect(send).not.toHaveBeenCalled();
  expect(await settleWrite(cache, comment, send)).toBe('stored');
});

it('sends a lost creation again only for its author, and with the same request id', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const creation = serverWrite<RequestInput>('POST', path, { name: 'Nord', requestId: 'a' }, 'repeatable');
  const sent: unknown[] = [];
  const loseAnswer = vi.fn(async ({ body }: ServerWrite) => {
    sent.push(body.requestId);
    signIn('Oleg');
    throw lost;
  });
  signIn('Jonas');
  await expect(settleWrite(cache, creation, loseAnswer)).rejects.toMatchObject({ status: 401 });
  expect(await findLostWrite(cache, creation, loseAnswer)).toBeUndefined();
  expect(sent).toEqual(['a']);
  signIn('Jonas');
  const again = { ...creation, body: { ...creation.body, requestId: 'b' } };
  expect(await settleWrite(cache, again, async ({ body }) => body.requestId)).toBe('a');
});

it('stops a series of requests when another user signs in', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => {
    signIn('Oleg');
    return Response.json({});
  });
  signIn('Jonas');
  const series = settleWrite(cache, comment, async (write, post) => {
    await post(write).catch(() => undefined);
    return post(write);
  });
  await expect(series).rejects.toMatchObject({ status: 401 });
  expect(fetched).toHaveBeenCalledTimes(1);
});

it('searches for a lost write only if its author sends it again', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const search = vi.fn(async () => 'found').mockRejectedValueOnce(lost);
  const write = { ...comment, outcome: async () => search };
  signIn('Jonas');
  await expect(settleWrite(cache, write, () => Promise.reject(lost))).rejects.toMatchObject({ status: 0 });
  signIn('Oleg');
  expect(await settleWrite(cache, write, async () => 'stored')).toBe('stored');
  signIn('Jonas');
  expect(await settleWrite(cache, write, async () => 'stored twice')).toBe('found');
});
