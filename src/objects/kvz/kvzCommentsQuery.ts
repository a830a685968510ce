import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { KvzCommentPage } from '../../core/contracts/kvz.ts';

/** One page of a cabinet's comments, newest first. */
export function kvzCommentsQuery(path: ApiPath, page: number) {
  return readQuery(queryKeys.comments(path, page), withQuery(path, { page }), KvzCommentPage);
}
