import { useQueryClient } from '@tanstack/react-query';
import { useContext, useEffect, useRef } from 'react';
import { z } from 'zod';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { uuid, Version, type VersionInput } from '../../core/contracts/fields.ts';
import type { CommentEditInput } from '../../core/contracts/kvz.ts';
import { type ListQuery, PagedList } from '../../core/ui/PagedList.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { LeaveGuardContext } from '../forms/LeaveGuardContext.ts';
import { VersionedForm } from '../forms/VersionedForm.tsx';
import type { ServerWriting } from '../writing/useServerWrite.ts';
import { CommentRow, type ObjectComment } from './CommentRow.tsx';
import { type AskedScope, type CommentScope, useCommentDraft } from './useCommentDraft.ts';

interface Props<Comment> {
  readonly objectId: string;
  readonly user: Pick<User, 'id' | 'role'>;
  /** The parts of the object that a comment can be about. */
  readonly scopes: readonly CommentScope[];
  /** The part for which the page was opened, or that was selected with a button beside the panel. */
  readonly askedScope?: AskedScope | undefined;
  readonly scopeOf: (comment: Comment) => CommentScope | undefined;
  /** Path of the list of comments. */
  readonly path: ApiPath;
  readonly comments: ListQuery<Comment>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  readonly write: ServerWriting;
  /** Creates the write that adds a comment. `scope` is empty if the comment is about the whole object. */
  readonly add: (text: string, scope: string) => ServerWrite;
}

/** The comments on an object and its parts, with a form that adds and changes them. */
export function CommentPanel<Comment extends ObjectComment>(props: Props<Comment>) {
  const { objectId, user, scopes, askedScope, scopeOf, path, comments, page, onPage, write, add } = props;
  const { t } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const cache = useQueryClient();
  const panel = useRef<HTMLElement>(null);
  const field = useRef<HTMLTextAreaElement>(null);
  const draft = useCommentDraft<Comment>(objectId, askedScope);
  const { changed, text, isEdited } = draft;
  useEffect(() => {
    if (changed) field.current?.focus();
  }, [changed]);
  const pressedAt = askedScope?.at;
  useEffect(() => {
    if (pressedAt === undefined) return;
    panel.current?.scrollIntoView({ behavior: 'smooth' });
    field.current?.focus({ preventScroll: true });
  }, [pressedAt]);

  const shownScope = changed ? scopeOf(changed) : draft.scope;
  // The part may be missing in `scopes`, which can contain a single page of a longer list.
  const isListed = !shownScope || scopes.some(({ value }) => value === shownScope.value);
  const choices = isListed ? scopes : [...scopes, shownScope];

  function save() {
    if (changed) {
      write.mutate(changeComment(path, changed, text), { onStored: draft.settleChange });
    } else {
      write.mutate(add(text, draft.scope?.value ?? ''), { onStored: draft.beginNext });
    }
  }

  /**
   * Continues after a colleague has changed the comment: the typed text is kept, based on the current version. If
   * the comment no longer exists, the text is discarded.
   */
  async function reload() {
    if (changed) {
      const isChanged = ({ id }: Pick<ObjectComment, 'id'>) => id === changed.id;
      const shown = comments.data?.items.find(isChanged);
      const all = shown
        ? []
        : await cache.fetchQuery({ ...allComments(path), staleTime: 0 }).catch(() => null);
      // Without an answer, the comment may still exist.
      if (!all) return;
      const current = shown ?? all.find(isChanged);
      if (current) draft.continueChange({ ...changed, ...current });
      else draft.dropChange(changed);
    }
    write.reset();
  }

  function startChange(comment: Comment) {
    function start() {
      forgetFailure();
      draft.startChange(comment);
    }
    if (changed && isEdited) askBefore(start);
    else start();
  }

  function cancelChange() {
    forgetFailure();
    draft.cancelChange();
  }

  /** Clears the error of the last save, since it is about the previous text of the field. */
  function forgetFailure() {
    if (write.error) write.reset();
  }

  function remove(comment: Comment) {
    if (!window.confirm(t('deleteCommentConfirm'))) return;
    const { version } = comment;
    write.mutate(serverWrite<VersionInput>('DELETE', commentPath(path, comment), { version }, 'repeatable'), {
      onSuccess: () => draft.dropChange(comment),
    });
  }

  return (
    <section ref={panel} className="panel comment-panel" id="comments">
      <h2>{t('comments')}</h2>
      <VersionedForm
        form={{
          key: `comment-form:${objectId}`,
          isEdited,
          isSaving: write.isRunning(changed ? commentPath(path, changed) : path),
          isSaved: write.isSuccess,
          canSend: text.trim() !== '',
          error: write.error,
          submit: save,
          reload,
        }}
        saveLabel={changed ? undefined : t('addComment')}
        onCancel={changed && cancelChange}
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
          <TextArea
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
                isBusy={write.isRunning(commentPath(path, comment))}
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

function commentPath(list: ApiPath, { id }: Pick<ObjectComment, 'id'>): ApiPath {
  return joinPaths(list, apiPath`/${id}`);
}

const WrittenComment = z.object({ id: uuid, text: z.string(), version: Version });

/** Fetches all pages, since newer comments may have moved the wanted one to another page. */
const allComments = (list: ApiPath) => readAllQuery(queryKeys.comments(list, 'all'), list, WrittenComment);

function changeComment(list: ApiPath, comment: ObjectComment, text: string): ServerWrite {
  const outcome = searchChange(allComments(list), (comments) => comments.find(({ id }) => id === comment.id));
  const { version } = comment;
  return serverWrite<CommentEditInput>('PATCH', commentPath(list, comment), { text, version }, outcome);
}
