import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { MuffeComment } from '../../core/contracts/muffe.ts';

const MuffeCommentPage = pageOf(MuffeComment);

/** One page of a closure's comments, newest first. */
export function muffeCommentsQuery(path: ApiPath, page: number) {
  return readQuery(queryKeys.muffeComments(path, page), withQuery(path, { page }), MuffeCommentPage);
}
