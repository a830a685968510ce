import { useContext, useEffect, useId, useRef, useState } from 'react';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { KvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import type { CommentEditInput, KvzComment, KvzDetail } from '../../core/contracts/kvz.ts';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { LeaveGuardContext } from '../../editing/LeaveGuardContext.ts';
import { RecordForm } from '../../editing/RecordForm.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addKvzComment } from './addKvzComment.ts';
import { KvzCommentList } from './KvzCommentList.tsx';
import { kvzPath } from './kvzPath.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly user: User;
  readonly firstScope?: KvzChecklistCode;
}

/** What people write about a cabinet or one item of its checklist. */
export function KvzComments({ kvz, user, firstScope }: Props) {
  const { t } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const field = useRef<HTMLTextAreaElement>(null);
  const [scope, setScope] = useState(firstScope);
  // As it was when its change began: with its text goes its version.
  const [edited, setEdited] = useState<KvzComment>();
  const [text, setText] = useState('');
  const write = useServerWrite('project');
  const isChanged = edited ? text !== edited.text : text.trim() !== '';
  useDirtyFlag(useId(), isChanged);
  useEffect(() => {
    if (edited) field.current?.focus();
  }, [edited]);

  const comments = joinPaths(kvzPath(kvz), apiPath`/comments`);
  const pathOf = ({ id }: KvzComment): ApiPath => joinPaths(comments, apiPath`/${id}`);

  function begin(comment?: KvzComment) {
    setEdited(comment);
    setText(comment?.text ?? '');
  }

  function save() {
    const onSuccess = () => begin();
    if (edited) {
      const body = { text, version: edited.version };
      write.mutate(serverWrite<CommentEditInput>('PATCH', pathOf(edited), body), { onSuccess });
    } else {
      write.mutate(addKvzComment(comments, user.id, { text, itemCode: scope ?? null }), { onSuccess });
    }
  }

  function remove(comment: KvzComment) {
    if (!window.confirm(t('deleteCommentConfirm'))) return;
    write.mutate(serverWrite<VersionInput>('DELETE', pathOf(comment), { version: comment.version }), {
      onSuccess: () => edited?.id === comment.id && begin(),
    });
  }

  return (
    <section className="panel" id="comments">
      <h2>{t('comments')}</h2>
      <RecordForm
        write={write}
        isEdited={isChanged}
        canSave={text.trim() !== ''}
        saveLabel={edited ? undefined : t('addComment')}
        onSubmit={save}
        onCancel={
          edited &&
          (() => {
            begin();
            setScope(undefined);
          })
        }
      >
        <label>
          {t('commentScope')}
          <select
            value={(edited ? edited.item?.code : scope) ?? ''}
            disabled={edited !== undefined}
            onChange={({ target }) => setScope(KvzChecklistCode.safeParse(target.value).data)}
          >
            <option value="">{t('generalComment')}</option>
            {KvzChecklistCode.options.map((code) => (
              <option key={code} value={code}>
                {t(`checklist.${code}`)}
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
            onChange={({ target }) => setText(target.value)}
          />
        </label>
      </RecordForm>
      <KvzCommentList
        path={comments}
        user={user}
        isBusy={write.isPending}
        onEdit={(comment) => askBefore(() => begin(comment))}
        onRemove={remove}
      />
    </section>
  );
}
