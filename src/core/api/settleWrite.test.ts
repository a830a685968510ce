import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { z } from 'zod';
import type { VersionInput } from '../contracts/fields.ts';
import type { KvzCommentInput } from '../contracts/kvz.ts';
import { ApiError } from './ApiError.ts';
import { apiPath, joinPaths } from './apiPath.ts';
import { searchAllIn, searchChange } from './findWritten.ts';
import { queryKeys } from './queryKeys.ts';
import { readQuery } from './readQuery.ts';
import { type EmptyInput, type ServerWrite, serverWrite } from './serverWrite.ts';
import { findLostWrite, settleWrite } from './settleWrite.ts';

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

/** A server with one project. `line` says what happens to the next requests, one after the other. */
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
  return { project, line, sent, write: (what: ServerWrite) => settleWrite(cache, what, send) };
}

it('takes a change as done whose answer got lost, once the record holds it', async () => {
  const { line, sent, write } = makeServer();
  line.push('LOSE_ANSWER');
  expect(await write(rename(' Neu ', 1))).toMatchObject({ name: 'Neu', version: 2 });
  expect(sent).toHaveLength(1);
});

it('says so when the server holds nothing of it, and sends it again only when asked', async () => {
  const { line, sent, write } = makeServer();
  line.push('HANG_UP');
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 503 });
  expect(sent).toHaveLength(1);
  expect(await write(rename('Neu', 1))).toMatchObject({ name: 'Neu' });
});

it('sends nothing as long as nobody knows what became of the same write', async () => {
  const { line, sent, write } = makeServer();
  line.push('LOSE_ANSWER', 'HANG_UP', 'HANG_UP');
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 0 });
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 0 });
  expect(await write(rename('Neu', 1))).toMatchObject({ name: 'Neu', version: 2 });
  expect(sent).toHaveLength(1);
});

it('goes on from its own change, and still tells of a colleague’s', async () => {
  const { project, line, write } = makeServer();
  line.push('LOSE_ANSWER', 'HANG_UP');
  await expect(write(rename('Neu', 1))).rejects.toMatchObject({ status: 0 });
  expect(await write(rename('Neuer', 1))).toMatchObject({ name: 'Neuer', version: 3 });
  line.push('HANG_UP', 'HANG_UP');
  await expect(write(rename('Am neuesten', 3))).rejects.toMatchObject({ status: 0 });
  Object.assign(project, { name: 'Von Oleg', version: 4 });
  await expect(write(rename('Am neuesten', 3))).rejects.toMatchObject({ code: 'STALE_WRITE' });
});

it('never takes a write for the one before that carries another secret', async () => {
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

it('sends a creation under the same id until it is known what became of it', async () => {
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

it('sends a creation though the list before it can’t be read, but not to a server that is away', async () => {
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

it('goes on from the version that the save of a whole plan tells', async () => {
  const workspace = apiPath`/projects/p/planning-workspace/MUFFE/m/save`;
  const search = vi.fn(async () => ({ version: 7 })).mockRejectedValueOnce(lost);
  const save = (name: string) =>
    serverWrite<Name>('POST', workspace, { name, version: 4 }, async () => search, {
      versionOf: workspace,
      readVersion: (answer) => Object(answer).version,
    });
  const cache = new QueryClient();
  const send = vi.fn(async ({ body }: ServerWrite): Promise<unknown> => body).mockRejectedValueOnce(lost);
  await expect(settleWrite(cache, save('HK 1'), send)).rejects.toMatchObject({ status: 0 });
  expect(await settleWrite(cache, save('HK 2'), send)).toEqual({ name: 'HK 2', version: 7 });
});

it('goes on from its own change below a record, and never from that of the user before', async () => {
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
  async function loseOne() {
    send.mockRejectedValueOnce(lost);
    search.mockRejectedValueOnce(lost);
    await expect(settleWrite(cache, remove('a'), send)).rejects.toMatchObject({ status: 0 });
  }
  signIn('Jonas');
  await loseOne();
  expect(await settleWrite(cache, remove('b'), send)).toEqual({ version: 5 });
  await loseOne();
  signIn('Oleg');
  expect(await settleWrite(cache, remove('b'), send)).toEqual({ version: 4 });
});

it('goes on after a save that the server took without raising the version, and not over a colleague’s change', async () => {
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

it('takes a removal as done that finds nothing more to remove', async () => {
  const send = vi.fn();
  send.mockRejectedValueOnce(lost).mockRejectedValueOnce(new ApiError(404, 'NOT_FOUND'));
  expect(
    await settleWrite(new QueryClient(), serverWrite<EmptyInput>('DELETE', path, {}, 'repeatable'), send),
  ).toEqual({});
});

const comment = serverWrite<KvzCommentInput>('POST', path, { text: 'Nass', itemCode: null }, 'repeatable');

it('never sends what one user has written under the name of the next', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const send = vi.fn(async () => 'stored');
  signIn('Jonas');
  const creation = settleWrite(cache, { ...comment, outcome: async () => void signIn('Oleg') }, send);
  await expect(creation).rejects.toMatchObject({ status: 401 });
  expect(send).not.toHaveBeenCalled();
  expect(await settleWrite(cache, comment, send)).toBe('stored');
});

it('sends nothing again once somebody else is signed in, and finds it when its writer is back', async () => {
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

it('keeps each step of a series from the next user', async () => {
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

it('looks for a lost record only for the one who wrote it', async () => {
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
