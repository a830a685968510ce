import { holds } from '../../core/api/findWritten.ts';
import { useKeptInput } from '../forms/useKeptInput.ts';
import type { ObjectComment } from './CommentRow.tsx';

/** A part of an object that a comment can be about. */
export interface CommentScope {
  readonly value: string;
  readonly label: string;
}

/** The part that is preselected for the next comment. */
export interface AskedScope extends CommentScope {
  /**
   * The time of the click, if a button on the same page has selected the part. The selection then only applies to
   * one comment.
   */
  readonly at?: number;
}

interface NewComment {
  readonly text: string;
  readonly scope: CommentScope | undefined;
  /** Identifies the `askedScope` that was current when this part was chosen. */
  readonly asked: string | undefined;
}

interface Change<Comment> {
  /** The comment as it was when the change began. Its version is sent with the new text. */
  readonly comment: Comment;
  readonly text: string;
}

/**
 * The drafts of an object's next comment and of a change to an earlier one. Each is kept separately until it is
 * stored or discarded, so that neither replaces the text of the other.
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
  // If the page has asked for another part since the user's choice, that part applies. If it no longer asks for
  // any, the choice stays as long as the comment has text.
  const scope =
    next.asked === asked ? next.scope : (askedScope ?? (next.text === '' ? undefined : next.scope));

  return {
    scope,
    chooseScope: (chosen: CommentScope | undefined) => setNext({ text: next.text, scope: chosen, asked }),
    changed: change?.comment,
    text: change ? change.text : next.text,
    setText: (text: string) => (change ? setChange({ ...change, text }) : setNext({ text, scope, asked })),
    isEdited: change ? change.text !== change.comment.text : next.text.trim() !== '',
    startChange: (comment: Comment) => setChange({ comment, text: comment.text }),
    /** Bases the typed text on another version of the comment. */
    continueChange: (comment: Comment) =>
      setChange((current) =>
        current?.comment.id === comment.id ? { comment, text: current.text } : current,
      ),
    /** Discards the change of a comment that no longer exists. */
    dropChange: ({ id }: Comment) =>
      setChange((current) => (current?.comment.id === id ? undefined : current)),
    /** Call this once the change is stored. Text typed since it was sent becomes a change of the stored version. */
    settleChange() {
      if (!change || endChange()) return;
      const { comment, text } = change;
      setChange((current) => {
        if (current?.comment.id !== comment.id) return current;
        // The user has already begun another change of the stored text.
        if (holds(current.comment, { text })) return current;
        if (current.text === text) return undefined;
        const version = current.comment.version + 1;
        return { comment: { ...comment, text, version }, text: current.text };
      });
    },
    cancelChange() {
      endChange();
      // An unfinished new comment continues unchanged. An empty one starts without a selected part.
      if (next.text === '') setNext({ text: '', scope: undefined, asked });
    },
    /**
     * Call this once the comment is stored. The next one is about the same part, unless a button had selected it.
     */
    beginNext() {
      if (endNext()) setNext({ text: '', scope: askedScope?.at === undefined ? scope : undefined, asked });
    },
  };
}
