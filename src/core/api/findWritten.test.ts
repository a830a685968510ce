import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { z } from 'zod';
import { crewUser } from '../contracts/userFixtures.ts';
import { ApiError } from './ApiError.ts';
import { apiPath } from './apiPath.ts';
import { searchCreatedIn } from './findWritten.ts';
import { queryKeys } from './queryKeys.ts';
import { serverWrite } from './serverWrite.ts';
import { settleWrite } from './settleWrite.ts';

const AHEAD_MS = 3_600_000;
const path = apiPath`/projects/p/bundles`;

/** A server with 60 bundles of the same name, whose clock is an hour ahead. */
function makeServer() {
  const serverTime = (agoMs = 0) => new Date(Date.now() + AHEAD_MS - agoMs).toISOString();
  const makeBundle = (at: number, createdAt: string) => ({
    id: `bbbbbbbb-0000-4000-8000-${String(at).padStart(12, '0')}`,
    name: 'MRV',
    createdAt,
  });
  const bundles = Array.from({ length: 60 }, (_, at) => makeBundle(at, serverTime(3000 + at)));
  const reads: string[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) => {
    reads.push(String(address));
    if (String(address).endsWith('/auth/me')) {
      return Response.json({
        user: { ...crewUser, offlineVerifiedAt: Date.parse(serverTime()) },
        csrfToken: '',
      });
    }
    const page = Number(/page=(\d+)/.exec(String(address))?.[1]);
    const found = bundles.filter(({ name }) => name === 'MRV');
    return Response.json({ items: found.slice(25 * (page - 1), 25 * page), total: found.length });
  });
  return {
    bundles,
    reads,
    add: (createdAt = serverTime()) => bundles.push(makeBundle(bundles.length, createdAt)),
  };
}

type Server = ReturnType<typeof makeServer>;

/** Creates a bundle and loses the answer. Returns the position of the bundle that is found on the server. */
async function create(whileSending: (server: Server) => unknown) {
  const server = makeServer();
  const row = z.object({ id: z.string(), name: z.string() });
  const outcome = searchCreatedIn(queryKeys.reziz('bundleList'), path, row, ({ name }) => name === 'MRV');
  const write = serverWrite<{ name: string }>('POST', path, { name: 'MRV' }, outcome);
  const result = await settleWrite(new QueryClient(), write, async () => {
    expect(server.reads).toHaveLength(1);
    whileSending(server);
    throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
  }).catch(({ status }: ApiError) => status);
  return result === 503 ? 'not stored' : server.bundles.findIndex(({ id }) => id === Object(result).id);
}

it.each<[name: string, whileSending: (server: Server) => unknown, found: number | 'not stored']>([
  ['finds the new record', ({ add }) => add(), 60],
  [
    'finds a record whose creation time lacks the fraction of a second',
    ({ add }) => add(`${new Date(Date.now() + AHEAD_MS).toISOString().slice(0, 19)}Z`),
    60,
  ],
  [
    'finds the new record although a colleague has renamed another one',
    ({ bundles, add }) => {
      Object.assign(bundles[40] ?? {}, { name: 'Nord' });
      add();
    },
    60,
  ],
  ['doesn’t take an earlier record for the new one', () => {}, 'not stored'],
  [
    'doesn’t take an earlier record for the new one after a colleague has given it the same name',
    ({ add }) => add(new Date(Date.now() + AHEAD_MS - 3000).toISOString()),
    'not stored',
  ],
])('after a lost answer among many similar records: %s', async (_name, whileSending, found) => {
  expect(await create(whileSending)).toBe(found);
});
