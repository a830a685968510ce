import type { FetchQueryOptions } from '@tanstack/react-query';
import { type PrepareSearch, searchNew } from '../../core/api/findWritten.ts';
import type { ObjectComment } from './CommentRow.tsx';

interface CommentPage {
  items: ObjectComment[];
}

/**
 * Finds the comment whose answer got lost in the first page of its list, the newest first: one's own that says the same.
 * What it is about is the caller's to compare.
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

/** Comments go, and older ones move up onto the page: only a younger one wasn't there. */
function isNew({ createdAt }: ObjectComment, before: readonly ObjectComment[]): boolean {
  return before.every((known) => Date.parse(known.createdAt) < Date.parse(createdAt));
}
