import type { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import type { KvzCommentInput } from '../contracts/kvz.ts';
import { apiPath } from './apiPath.ts';
import { queryKeys } from './queryKeys.ts';
import { apiFetch } from './serverClient.ts';
import { sendWrite, serverWrite } from './serverWrite.ts';

const path = apiPath`/projects/${'p'}/kvz/${'k'}/comments`;

it('sends the body that its contract describes', async () => {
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

it('compiles neither a wrong body nor a key outside the table', () => {
  // The compiler is what tests these lines: they never run.
  const lines = (cache: QueryClient) => {
    // @ts-expect-error A misspelt member.
    serverWrite<KvzCommentInput>('POST', path, { text: 'Nass', itemcode: null }, 'repeatable');
    // @ts-expect-error A missing one.
    serverWrite<KvzCommentInput>('POST', path, { text: 'Nass' }, 'repeatable');
    // @ts-expect-error Nothing says how to learn what became of it.
    serverWrite<KvzCommentInput>('POST', path, { text: 'Nass', itemCode: null });
    // @ts-expect-error No contract.
    serverWrite('POST', path, { text: 'Nass' }, 'repeatable');
    // @ts-expect-error A write that goes past all that.
    void sendWrite({ method: 'POST', path, body: { text: 'Nass' } });
    // @ts-expect-error The way to read.
    void apiFetch(path, { method: 'POST', body: '{}' });

    void cache.invalidateQueries({ queryKey: queryKeys.kvz('p', 'k') });
    // @ts-expect-error A key outside the table, though its family exists.
    void cache.invalidateQueries({ queryKey: ['kvz', 'k', 'p'] });
    // @ts-expect-error The same where data is put.
    cache.setQueryData(['kvz', 'k', 'p'], {});
  };
  expect(lines).toBeTypeOf('function');
});
