import type { ApiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { KvzCommentInput } from '../../core/contracts/kvz.ts';
import { searchComment } from '../../editing/comments/searchComment.ts';
import { kvzCommentsQuery } from './kvzCommentsQuery.ts';

/** The write that adds a comment. If its answer is lost, the comment is recognized by author, text and item. */
export function addKvzComment(path: ApiPath, authorId: string, input: KvzCommentInput) {
  const { text, itemCode } = input;
  const search = searchComment(
    kvzCommentsQuery(path, 1),
    { authorId, text },
    ({ item }) => (item?.code ?? null) === itemCode,
  );
  return serverWrite<KvzCommentInput>('POST', path, input, search);
}
