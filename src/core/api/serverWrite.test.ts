import type { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import type { KvzCommentInput } from '../contracts/kvz.ts';
import { apiPath } from './apiPath.ts';
import { queryKeys } from './queryKeys.ts';
import { apiFetch } from './serverClient.ts';
import { sendWrite, serverWrite } from './serverWrite.ts';

const path = apiPath`/projects/${'p'}/kvz/${'k'}/comments`;

it('sendWrite sends the body as JSON and returns the answer', async () => {
  const apiFetch = vi.fn(async () => ({ id: 'c' }));
  const write = serverWrite<KvzCommentInput>('POST', path, { text: 'Nass', itemCode: null }, 'repeatable');
  expect(await sendWrite(write, { server: { apiFetch } })).toEqual({ id: 'c' });
  expect(apiFetch).toHaveBeenCalledWith(path, {
    method: 'POST',
    body: '{"text":"Nass","itemCode":null}',
    signal: undefined,
    timeoutMs: 12_000,
  });
});

it('wrong bodies and handwritten query keys don’t compile', () => {
  // The compiler tests these lines. They never run.
  const lines = (cache: QueryClient) => {
    // @ts-expect-error A misspelt member.
    serverWrite<KvzCommentInput>('POST', path, { text: 'Nass', itemcode: null }, 'repeatable');
    // @ts-expect-error A missing member.
    serverWrite<KvzCommentInput>('POST', path, { text: 'Nass' }, 'repeatable');
    // @ts-expect-error No `outcome`, which says how to find out what became of the write.
    serverWrite<KvzCommentInput>('POST', path, { text: 'Nass', itemCode: null });
    // @ts-expect-error No contract.
    serverWrite('POST', path, { text: 'Nass' }, 'repeatable');
    // @ts-expect-error A write that `serverWrite` didn't create.
    void sendWrite({ method: 'POST', path, body: { text: 'Nass' } });
    // @ts-expect-error `apiFetch` is for reads only.
    void apiFetch(path, { method: 'POST', body: '{}' });

    void cache.invalidateQueries({ queryKey: queryKeys.kvz('p', 'k') });
    // @ts-expect-error A key that `queryKeys` didn't create, though its family exists.
    void cache.invalidateQueries({ queryKey: ['kvz', 'k', 'p'] });
    // @ts-expect-error Data can't be stored under such a key, either.
    cache.setQueryData(['kvz', 'k', 'p'], {});
  };
  expect(lines).toBeTypeOf('function');
});
