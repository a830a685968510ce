import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { apiPath } from './apiPath.ts';
import { joinRunning } from './joinRunning.ts';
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
])('sends only what isn’t already running: %s', (_, writes, sent) => {
  const cache = new QueryClient();
  const run = vi.fn((_index: number) => new Promise<unknown>(() => {}));
  for (const [index, write] of writes.entries()) void joinRunning(cache, write, () => run(index));
  expect(run.mock.calls.flat()).toEqual(sent);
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
