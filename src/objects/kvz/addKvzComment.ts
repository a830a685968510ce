import type { ApiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { KvzCommentInput } from '../../core/contracts/kvz.ts';
import { searchComment } from '../../editing/comments/searchComment.ts';
import { kvzCommentsQuery } from './kvzCommentsQuery.ts';

/** The write that adds a comment. Sent again after a lost answer, it finds the one that is there already. */
export function addKvzComment(path: ApiPath, authorId: string, input: KvzCommentInput) {
  const { text, itemCode } = input;
  const search = searchComment(
    kvzCommentsQuery(path, 1),
    { authorId, text },
    ({ item }) => (item?.code ?? null) === itemCode,
  );
  return serverWrite<KvzCommentInput>('POST', path, input, search);
}
