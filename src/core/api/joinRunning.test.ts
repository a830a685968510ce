import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { apiPath } from './apiPath.ts';
import { joinRunning, settleOnce } from './joinRunning.ts';
import { queryKeys } from './queryKeys.ts';
import { serverWrite } from './serverWrite.ts';

type Content = Record<string, unknown>;
const path = apiPath`/users/u/blocked`;
const block = (blocked: boolean) => serverWrite<Content>('PATCH', path, { blocked }, 'repeatable');
const create = (text: string, requestId = '', changesNothing = false) =>
  serverWrite<Content>('POST', path, { text, requestId }, 'repeatable', { changesNothing });

it.each([
  ['a creation that was sent twice, with two request ids', [create('wet', 'a'), create('wet', 'b')], [0]],
  ['different creations', [create('wet'), create('dry'), create('wet')], [0, 1]],
  ['a box that was checked, unchecked and checked', [block(true), block(false), block(true)], [0, 1, 2]],
  ['a preview that was requested twice', [create('wet', '', true), create('wet', '', true)], [0, 1]],
])('sends only what isn’t already running: %s', async (_, writes, sent) => {
  const cache = new QueryClient();
  const run = vi.fn(async (_index: number) => 'stored');
  await Promise.all(writes.map((write, index) => joinRunning(cache, write, () => run(index))));
  expect(run.mock.calls.flat()).toEqual(sent);
});

const name = (value: string, note = '') => ({ name: value, note, version: 4 });

it.each([
  ['a corrected name', [name('Nrd'), name('Nord')], ['Nrd 4', 'Nord 5'], 'Nord'],
  [
    'a name that was corrected twice',
    [name('Nrd'), name('Nor'), name('Nrd')],
    ['Nrd 4', 'Nor 5', 'Nrd 6'],
    'Nrd',
  ],
  [
    'a name that was saved again after a refetch',
    [name('Nord'), { ...name('Nord'), version: 5 }],
    ['Nord 4', 'Nord 5'],
    'Nord',
  ],
  ['a name that was corrected after a refused one', [name(''), name('Nord')], [' 4', 'Nord 4'], 'Nord'],
  // The second form may still have shown the old name.
  [
    'a name and a note, which might revert each other',
    [name('Nord'), name('Alt', 'Nass')],
    ['Nord 4', 'Alt 4'],
    'Nord',
  ],
])('stores the user’s last change last, without a conflict: %s', async (_, changes, sent, stored) => {
  const project = { name: 'Alt', version: 4 };
  const requests: string[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (_address, init) => {
    const next: typeof project = JSON.parse(String(init?.body));
    requests.push(`${next.name} ${next.version}`);
    if (next.name === '') return Response.json({ code: 'VALIDATION_ERROR' }, { status: 400 });
    if (next.version !== project.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    return Response.json(Object.assign(project, { name: next.name, version: next.version + 1 }));
  });
  const cache = new QueryClient();
  await Promise.allSettled(
    changes.map((body) => settleOnce(cache, serverWrite<Content>('PATCH', path, body, 'repeatable'))),
  );
  expect(requests).toEqual(sent);
  expect(project.name).toBe(stored);
});

it.each([
  ['none fails', 'answered', 'abcd'],
  ['one is refused', 'refused', 'acd'],
  ['the answer to one is lost', 'lost', 'abcd'],
])('saves quick changes to several parts of a record without a conflict if %s', async (_, fate, expected) => {
  let saved = '';
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, init) => {
    const part = String(address).at(-1);
    if (part === 'b' && fate === 'refused') {
      return Response.json({ code: 'VALIDATION_ERROR' }, { status: 400 });
    }
    const { version } = JSON.parse(String(init?.body));
    if (version !== 4 + saved.length) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    saved += part;
    if (part === 'b' && fate === 'lost') throw new TypeError('Failed to fetch');
    return Response.json({});
  });
  const cache = new QueryClient();
  const change = (part: string, required: boolean) => {
    const search = async () => async () => (saved.includes(part) ? {} : undefined);
    const body = { required, version: 4 };
    const versionOf = apiPath`/plans/p`;
    return serverWrite<Content>('PATCH', apiPath`/parts/${part}`, body, search, { versionOf });
  };
  const changes = [change('a', false), change('b', false), change('c', false), change('d', true)];
  await Promise.allSettled(changes.map((write) => settleOnce(cache, write)));
  expect(saved).toBe(expected);
});

it('doesn’t send a change that waits for an earlier one if another user signs in meanwhile', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const run = vi.fn(async () => 'stored');
  signIn('Jonas');
  void joinRunning(cache, block(true), run);
  const second = joinRunning(cache, block(false), run);
  signIn('Oleg');
  await expect(second).rejects.toMatchObject({ status: 401 });
  expect(run).toHaveBeenCalledTimes(1);
});

it('sends the same write for another user, and again once it has ended', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const run = vi.fn(async () => 'stored');
  const send = () => joinRunning(cache, create('wet'), run);
  signIn('Jonas');
  const first = send();
  signIn('Oleg');
  await Promise.all([first, send()]);
  expect(run).toHaveBeenCalledTimes(2);
  await send();
  expect(run).toHaveBeenCalledTimes(3);
});
