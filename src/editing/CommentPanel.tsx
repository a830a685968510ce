/*
 * Lists the comments on an object and offers one form that both adds a comment and changes an
 * existing one. Which of the two it does depends on `changed` from the draft hook: if set, the
 * form edits that comment, otherwise it writes a new one. Saving and deleting share a single
 * `write`, so its pending state locks the form's and the rows' buttons together, and its error
 * appears in the form. Rows start a change or a removal here, and the draft is told when either is
 * through.
 */
import { useContext, useEffect, useRef } from 'react';
import { type ApiPath, apiPath, joinPaths } from '../core/api/apiPath.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { User } from '../core/contracts/accounts.ts';
import type { VersionInput } from '../core/contracts/fields.ts';
import type { CommentEditInput } from '../core/contracts/kvz.ts';
import { type ListQuery, PagedList } from '../core/ui/PagedList.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { CommentRow, type ObjectComment } from './CommentRow.tsx';
import { LeaveGuardContext } from './LeaveGuardContext.ts';
import { type AskedScope, type CommentScope, useCommentDraft } from './useCommentDraft.ts';
import type { ServerWriting } from './useServerWrite.ts';
import { VersionedForm } from './VersionedForm.tsx';

interface Props<Comment> {
  readonly objectId: string;
  readonly user: Pick<User, 'id' | 'role'>;
  /** What a comment can be about, beside the whole object. */
  readonly scopes: readonly CommentScope[];
  /** What the screen was opened to comment on, or a button beside the panel was pressed for. */
  readonly askedScope?: AskedScope | undefined;
  /**
   * Undefined means that the comment is about the whole object.
   */
  readonly scopeOf: (comment: Comment) => CommentScope | undefined;
  /** Where the comments lie. */
  readonly path: ApiPath;
  /**
   * One page of comments, not all of them; `reload` searches just these rows.
   */
  readonly comments: ListQuery<Comment>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  readonly write: ServerWriting;
  /** The write that adds a comment; `scope` is empty for the whole object. */
  readonly add: (text: string, scope: string) => ServerWrite;
}

/** What people write about an object, or about one part of the work there. */
export function CommentPanel<Comment extends ObjectComment>(props: Props<Comment>) {
  const { objectId, user, scopes, askedScope, scopeOf, path, comments, page, onPage, write, add } = props;
  const { t } = useTexts();
  // Runs a step at once, or after the user agrees to lose unsaved input.
  const { askBefore } = useContext(LeaveGuardContext);
  const panel = useRef<HTMLElement>(null);
  const field = useRef<HTMLTextAreaElement>(null);
  const draft = useCommentDraft<Comment>(objectId, askedScope);
  const { changed, text, isEdited } = draft;
  // Moves the cursor into the text field when a change begins or switches to another comment, but
  // not when it ends.
  useEffect(() => {
    if (changed) field.current?.focus();
  }, [changed]);
  // Taken out of `askedScope` so that the effect below follows the press itself. An equal object
  // built anew by the parent doesn't scroll the page again, while a press with a new `at` does,
  // even for the same scope.
  const pressedAt = askedScope?.at;
  useEffect(() => {
    if (pressedAt === undefined) return;
    panel.current?.scrollIntoView({ behavior: 'smooth' });
    // Plain focus would make the browser jump to the field and cut the smooth scrolling short.
    field.current?.focus({ preventScroll: true });
  }, [pressedAt]);

  // A comment keeps its scope while its text is changed, so the select then shows that scope and
  // is disabled.
  const shownScope = changed ? scopeOf(changed) : draft.scope;
  // What was chosen elsewhere needn't be on the page that the choice was made of.
  const isListed = !shownScope || scopes.some(({ value }) => value === shownScope.value);
  // The select needs an option for its value. With scopes A and B and a draft about C, the choices
  // become A, B and C.
  const choices = isListed ? scopes : [...scopes, shownScope];

  const pathOf = ({ id }: Comment) => joinPaths(path, apiPath`/${id}`);

  // A change sends the text with the version it started from, so the server can notice a
  // colleague's edit; the scope isn't sent. The promise is used because callbacks given to
  // `mutate` are skipped after the component unmounts. Its empty rejection handler keeps a failed
  // save from surfacing as an unhandled rejection.
  function save() {
    const request = changed
      ? serverWrite<CommentEditInput>('PATCH', pathOf(changed), { text, version: changed.version })
      : add(text, draft.scope?.value ?? '');
    // Also when the screen has gone meanwhile: what is stored must not come back as a draft. The form tells a failure.
    write.mutateAsync(request).then(changed ? draft.endChange : draft.beginNext, () => undefined);
  }

  /** Over a colleague's change: the comment as it is now. */
  function reload() {
    // Undefined if the comment has been deleted or isn't among the loaded rows; the change is then
    // given up.
    const current = comments.data?.items.find(({ id }) => id === changed?.id);
    // Clears the old error, which would otherwise stay in the form beside the reloaded comment.
    write.reset();
    // Starting over with the listed comment also takes its version, which the next save sends.
    if (current) draft.startChange(current);
    else draft.endChange();
  }

  function startChange(comment: Comment) {
    const start = () => draft.startChange(comment);
    // Only an edited change of another comment is asked about. Without one, the new change starts
    // at once.
    if (changed && isEdited) askBefore(start);
    else start();
  }

  function remove(comment: Comment) {
    if (!window.confirm(t('deleteCommentConfirm'))) return;
    write.mutate(serverWrite<VersionInput>('DELETE', pathOf(comment), { version: comment.version }), {
      // Ends the change if the form holds the deleted comment, since a later save would address
      // one that is gone. A change of another comment goes on.
      onSuccess: () => changed?.id === comment.id && draft.endChange(),
    });
  }

  return (
    <section ref={panel} className="panel comment-panel" id="comments">
      <h2>{t('comments')}</h2>
      <VersionedForm
        form={{
          key: `comment-form:${objectId}`,
          isEdited,
          isSaving: write.isPending,
          isSaved: write.isSuccess,
          canSend: text.trim() !== '',
          error: write.error,
          submit: save,
          reload,
        }}
        saveLabel={changed ? undefined : t('addComment')}
        onCancel={changed && draft.cancelChange}
      >
        <label>
          {t('commentScope')}
          <select
            value={shownScope?.value ?? ''}
            disabled={changed !== undefined}
            onChange={({ target }) => draft.chooseScope(choices.find(({ value }) => value === target.value))}
          >
            <option value="">{t('generalComment')}</option>
            {choices.map(({ value, label }) => (
              <option key={value} value={value}>
                {label}
              </option>
            ))}
          </select>
        </label>
        <label>
          {t('commentText')}
          <textarea
            ref={field}
            required
            maxLength={4000}
            rows={3}
            value={text}
            onChange={({ target }) => draft.setText(target.value)}
          />
        </label>
      </VersionedForm>
      <PagedList
        query={comments}
        page={page}
        onPage={onPage}
        empty={<p className="soft">{t('noComments')}</p>}
      >
        {(rows) => (
          <ul className="rows comments">
            {rows.map((comment) => (
              <CommentRow
                key={comment.id}
                comment={comment}
                about={scopeOf(comment)?.label ?? t('generalComment')}
                canChange={comment.author.id === user.id || user.role === 'ADMIN'}
                isBusy={write.isPending}
                onChange={() => startChange(comment)}
                onRemove={() => remove(comment)}
              />
            ))}
          </ul>
        )}
      </PagedList>
    </section>
  );
}
