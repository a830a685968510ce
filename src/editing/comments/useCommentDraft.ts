import { useKeptInput } from '../forms/useKeptInput.ts';
import type { ObjectComment } from './CommentRow.tsx';

/** What a comment is about, beside the whole object. */
export interface CommentScope {
  readonly value: string;
  readonly label: string;
}

/** What the next comment is asked to be about. */
export interface AskedScope extends CommentScope {
  /** When a button on the same page asked for it, which then holds for one comment. */
  readonly at?: number;
}

interface NewComment {
  readonly text: string;
  readonly scope: CommentScope | undefined;
  /** The scope that the screen had asked for when this one was chosen. */
  readonly asked: string | undefined;
}

interface Change<Comment> {
  /** As it was when the change began: with its text goes its version. */
  readonly comment: Comment;
  readonly text: string;
}

/**
 * The next comment on an object, and the change of an older one. Both stay until they are stored or discarded, each in
 * its own place, so that neither takes the other's text.
 */
export function useCommentDraft<Comment extends ObjectComment>(
  objectId: string,
  askedScope: AskedScope | undefined,
) {
  const asked = askedScope && [askedScope.value, askedScope.at].join(' ');
  const [next, setNext, endNext] = useKeptInput<NewComment>(
    `comment:${objectId}`,
    () => ({ text: '', scope: askedScope, asked }),
    ({ text }) => text.trim() !== '',
  );
  const [change, setChange, endChange] = useKeptInput<Change<Comment> | undefined>(
    `comment-change:${objectId}`,
    () => undefined,
    (changed) => changed !== undefined && changed.text !== changed.comment.text,
  );
  // An earlier choice claims no later comment, but goes where its text goes.
  const scope =
    next.asked === asked ? next.scope : (askedScope ?? (next.text === '' ? undefined : next.scope));

  return {
    scope,
    chooseScope: (chosen: CommentScope | undefined) => setNext({ text: next.text, scope: chosen, asked }),
    changed: change?.comment,
    text: change ? change.text : next.text,
    setText: (text: string) => (change ? setChange({ ...change, text }) : setNext({ text, scope, asked })),
    isEdited: change ? change.text !== change.comment.text : next.text.trim() !== '',
    startChange: (comment: Comment, text = comment.text) => setChange({ comment, text }),
    /** Once the comment is gone. */
    dropChange: ({ id }: Comment) =>
      setChange((current) => (current?.comment.id === id ? undefined : current)),
    /** Once the change is stored. What was typed since is one of the comment that it has led to. */
    settleChange() {
      if (!change || endChange()) return;
      const { comment, text } = change;
      const stored = { ...comment, text, version: comment.version + 1 };
      setChange((current) =>
        current?.comment.id === comment.id ? { comment: stored, text: current.text } : current,
      );
    },
    cancelChange() {
      endChange();
      // A half-written comment goes on as it was; a new one begins without a choice.
      if (next.text === '') setNext({ text: '', scope: undefined, asked });
    },
    /** Once the comment is stored: on a page that was opened for one thing, the one after it is about the same. */
    beginNext() {
      if (endNext()) setNext({ text: '', scope: askedScope?.at === undefined ? scope : undefined, asked });
    },
  };
}
