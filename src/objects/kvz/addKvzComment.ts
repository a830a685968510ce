import type { ApiPath } from '../../core/api/apiPath.ts';
import { searchIn } from '../../core/api/sendCreation.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type KvzComment, KvzCommentInput } from '../../core/contracts/kvz.ts';
import { kvzCommentsQuery } from './kvzCommentsQuery.ts';

/** The write that adds a comment. Sent again after a lost answer, it finds the one that is there already. */
export function addKvzComment(path: ApiPath, authorId: string, input: KvzCommentInput) {
  const search = searchIn(kvzCommentsQuery(path, 1), (now, before) =>
    now.items.find((comment) => isNew(comment, before.items) && holds(comment, authorId, input)),
  );
  return serverWrite<KvzCommentInput>('POST', path, input, search);
}

/** Comments go, and older ones move up onto the page: only a younger one wasn't there. */
function isNew({ createdAt }: KvzComment, before: readonly KvzComment[]): boolean {
  return before.every((known) => Date.parse(known.createdAt) < Date.parse(createdAt));
}

function holds({ author, text, item }: KvzComment, authorId: string, input: KvzCommentInput): boolean {
  const written = KvzCommentInput.parse(input);
  return author.id === authorId && text === written.text && (item?.code ?? null) === written.itemCode;
}
