import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type PopCommentInput, PopCommentPage } from '../../core/contracts/pops.ts';
import { searchComment } from '../../editing/comments/searchComment.ts';
import { type PopPlace, popPath } from './popPath.ts';

/** One page of a POP's comments, newest first. */
export function popCommentsQuery(pop: PopPlace, page: number) {
  const path = joinPaths(popPath(pop), apiPath`/comments`);
  return readQuery(queryKeys.reziz('popComments', pop.id, page), withQuery(path, { page }), PopCommentPage);
}

/** The write that adds a comment. If its answer is lost, the comment is recognized by author, text and splice. */
export function addPopComment(pop: PopPlace, authorId: string, input: PopCommentInput) {
  const { text, assignmentId } = input;
  const search = searchComment(
    popCommentsQuery(pop, 1),
    { authorId, text },
    (comment) => comment.assignmentId === assignmentId,
  );
  return serverWrite<PopCommentInput>('POST', joinPaths(popPath(pop), apiPath`/comments`), input, search);
}
