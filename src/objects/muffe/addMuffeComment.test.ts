import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { settleWrite } from '../../core/api/settleWrite.ts';
import type { MuffeComment } from '../../core/contracts/muffe.ts';
import { addMuffeComment } from './addMuffeComment.ts';

const id = 'cccccccc-0000-4000-8000-000000000001';
const none = { checklistCode: null, workId: null, assignmentId: null };

it.each([
  ['', none],
  ['checklist:CABLE', { ...none, checklistCode: 'CABLE' }],
  [`work:${id}`, { ...none, workId: id }],
  [`assignment:${id}`, { ...none, assignmentId: id }],
] as const)(
  'adds a comment with the scope "%s", and recognizes it after a lost answer',
  async (scope, about) => {
    const write = addMuffeComment(apiPath`/projects/p/muffen/m/comments`, id, ' Nass ', scope);
    expect(write.body).toEqual({ text: 'Nass', ...about });
    let items: MuffeComment[] = [];
    const server = vi.spyOn(globalThis, 'fetch');
    server.mockImplementation(async () =>
      Response.json({ items, total: items.length, page: 1, pageSize: 25 }),
    );
    const arrived = makeComment(about);
    const found = settleWrite(new QueryClient(), write, async () => {
      items = [makeComment({ ...none, checklistCode: 'ENCLOSURE' }), arrived];
      throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
    });
    expect(await found).toEqual(arrived);
    server.mockRestore();
  },
);

function makeComment(about: Pick<MuffeComment, keyof typeof none>): MuffeComment {
  const at = '2026-03-02T08:00:00.000Z';
  const author = { id, name: 'Jonas' };
  return {
    id,
    muffeId: id,
    text: 'Nass',
    version: 0,
    createdAt: at,
    updatedAt: at,
    author,
    workLabel: null,
    ...about,
  };
}
