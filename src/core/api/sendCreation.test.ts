import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import type { KvzCommentInput } from '../contracts/kvz.ts';
import { ApiError } from './ApiError.ts';
import { apiPath } from './apiPath.ts';
import { queryKeys } from './queryKeys.ts';
import { sendCreation } from './sendCreation.ts';
import { serverWrite } from './serverWrite.ts';

it('never sends what one user has written under the name of the next', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const write = serverWrite<KvzCommentInput>('POST', apiPath`/comments`, { text: 'Nass', itemCode: null });
  const send = vi.fn(async () => 'stored');
  signIn('Jonas');
  const creation = sendCreation(cache, write, async () => void signIn('Oleg'), send);
  await expect(creation).rejects.toMatchObject({ status: 401 });
  expect(send).not.toHaveBeenCalled();
  expect(await sendCreation(cache, write, async () => undefined, send)).toBe('stored');
});

it('looks for a lost record only for the one who wrote it', async () => {
  const cache = new QueryClient();
  const signIn = (id: string) => cache.setQueryData(queryKeys.session(), { user: { id }, csrfToken: id });
  const write = serverWrite<KvzCommentInput>('POST', apiPath`/comments`, { text: 'Nass', itemCode: null });
  const search = async () => async () => 'found';
  signIn('Jonas');
  const lost = sendCreation(cache, write, search, () =>
    Promise.reject(new ApiError(0, 'NETWORK_ERROR', undefined, false)),
  );
  await expect(lost).rejects.toMatchObject({ status: 0 });
  signIn('Oleg');
  expect(await sendCreation(cache, write, search, async () => 'stored')).toBe('stored');
  signIn('Jonas');
  expect(await sendCreation(cache, write, search, async () => 'stored twice')).toBe('found');
});
