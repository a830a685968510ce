import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { settleWrite } from '../../core/api/settleWrite.ts';
import type { KvzComment } from '../../core/contracts/kvz.ts';
import { addKvzComment } from './addKvzComment.ts';

const path = apiPath`/projects/p/kvz/k/comments`;
const ownId = 'cccccccc-0000-4000-8000-000000000001';
const otherId = 'cccccccc-0000-4000-8000-000000000002';
const old = comment({ id: 'old', createdAt: '2026-03-01T08:00:00.000Z' });

it.each<[string, KvzComment, boolean]>([
  ['the user’s own comment', comment({}), true],
  ['a comment by another user', comment({ author: { id: otherId, name: 'Oleg' } }), false],
  ['a comment on a checklist item', comment({ item: { code: 'CABLE' } }), false],
  ['a comment with more text', comment({ text: 'Nass, oben' }), false],
  ['an older comment that has moved up', comment({ createdAt: '2026-02-01T08:00:00.000Z' }), false],
])('after a lost answer, recognizes only the user’s new comment: %s', async (_which, arrived, isIt) => {
  let items = [old];
  const server = vi.spyOn(globalThis, 'fetch');
  server.mockImplementation(async () => Response.json({ items, total: items.length }));
  const write = addKvzComment(path, ownId, { text: ' Nass ', itemCode: null });
  const found = settleWrite(new QueryClient(), write, async () => {
    items = [arrived, old];
    throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
  });
  expect(await found.catch(() => undefined)).toEqual(isIt ? arrived : undefined);
  server.mockRestore();
});

function comment(differing: Partial<KvzComment>): KvzComment {
  const at = '2026-03-02T08:00:00.000Z';
  const author = { id: ownId, name: 'Jonas' };
  return {
    id: 'new',
    text: 'Nass',
    version: 0,
    createdAt: at,
    updatedAt: at,
    author,
    item: null,
    ...differing,
  };
}
