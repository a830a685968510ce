import type { FetchQueryOptions } from '@tanstack/react-query';
import { type PrepareSearch, searchNew } from '../../core/api/findWritten.ts';
import type { ObjectComment } from './CommentRow.tsx';

interface CommentPage {
  items: ObjectComment[];
}

/**
 * Finds a new comment if the server's answer to the write was lost: the user's comment with the same text, on the
 * first page of the list, which contains the newest. `isAboutSame` compares the commented part.
 */
export function searchComment<Page extends CommentPage>(
  list: FetchQueryOptions<Page, Error, Page>,
  written: { readonly authorId: string; readonly text: string },
  isAboutSame: (comment: Page['items'][number]) => boolean,
): PrepareSearch {
  const isWritten = ({ author, text }: ObjectComment) =>
    author.id === written.authorId && text === written.text.trim();
  return searchNew(
    list,
    ({ items }): Page['items'] => items,
    (comment) => isWritten(comment) && isAboutSame(comment),
    isNew,
  );
}

/**
 * Whether the comment is newer than all that were listed before the write. Being unlisted before isn't enough: when
 * a comment is deleted, an old one moves up to the first page.
 */
function isNew({ createdAt }: ObjectComment, before: readonly ObjectComment[]): boolean {
  return before.every((known) => Date.parse(known.createdAt) < Date.parse(createdAt));
}
