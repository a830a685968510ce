import type { ApiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type MuffeComment, MuffeCommentInput } from '../../core/contracts/muffe.ts';
import { searchComment } from '../../editing/comments/searchComment.ts';
import { muffeCommentsQuery } from './muffeCommentsQuery.ts';

const memberByPrefix: ReadonlyMap<string, keyof MuffeComment & keyof MuffeCommentInput> = new Map([
  ['checklist', 'checklistCode'],
  ['work', 'workId'],
  ['assignment', 'assignmentId'],
]);

/**
 * The write that adds a comment. `scope` is what the comment is about, such as "work:<id>"; empty for the whole
 * closure.
 */
export function addMuffeComment(path: ApiPath, authorId: string, text: string, scope: string) {
  const colon = scope.indexOf(':');
  const member = memberByPrefix.get(scope.slice(0, colon));
  const input = MuffeCommentInput.parse({ text, ...(member && { [member]: scope.slice(colon + 1) }) });
  const search = searchComment(
    muffeCommentsQuery(path, 1),
    { authorId, text },
    (comment) => readMuffeScope(comment) === scope,
  );
  return serverWrite<MuffeCommentInput>('POST', path, input, search);
}

/** Returns what a comment is about, in the format of `scope` above. */
export function readMuffeScope(comment: MuffeComment): string {
  for (const [prefix, member] of memberByPrefix) if (comment[member]) return `${prefix}:${comment[member]}`;
  return '';
}
