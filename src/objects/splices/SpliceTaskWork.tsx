import { Check, MessageSquare, Play } from 'lucide-react';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import type { User } from '../../core/contracts/accounts.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useNavigateToComments } from '../../editing/comments/useNavigateToComments.ts';
import { CreatedNote } from '../../editing/forms/CreatedNote.tsx';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { isRefusal } from '../../editing/useShownRecord.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { SpliceErrorAlert } from '../../splice-plans/progress/SpliceErrorAlert.tsx';
import { ownerOf } from '../../splice-plans/progress/spliceTasks.ts';
import { useSpliceWork } from '../../splice-plans/progress/useSpliceWork.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addTaskComment } from './addTaskComment.ts';

interface Props {
  readonly projectId: string;
  readonly task: SpliceTask;
  /** The name of the splice. */
  readonly name: string;
  readonly user: Pick<User, 'id'>;
  /** The query that reads the splice. */
  readonly query: ShownQuery;
}

/** Records that a splice has been started or completed, with an optional comment. */
export function SpliceTaskWork({ projectId, task, name, user, query }: Props) {
  const { t } = useTexts();
  const { completed, startedAt } = task.progress;
  const [isAsking, setIsAsking] = useState(false);
  const [comment, setComment, forgetSent] = useKeptInput(
    `splice-comment:${task.id}`,
    () => '',
    (text) => text.trim() !== '',
  );
  const { kind, id } = ownerOf(task);
  const showComments = useNavigateToComments(kind, { projectId, id });
  const work = useSpliceWork({ projectId, authorId: user.id, comment, forgetSent });
  const commenting = useServerWrite('fibre');
  const [isRewriting, setIsRewriting] = useState(false);
  const isEmpty = comment.trim() === '';
  /** The last comment, if its save seemed to have failed but was found while the user was typing the next one. */
  const [stored, setStored] = useState<string>();

  if (completed && isEmpty && !isRewriting) {
    return commenting.isSuccess && <p role="status">{t('stage322.saved')}</p>;
  }
  // Whether the splice no longer exists, or the user may no longer see it.
  const isGone = isRefusal(query.error);
  // Whether the splice is completed or gone. The typed text can then only be sent as a comment.
  const isLate = (completed || isGone) && !work.isSending;
  const isClosed = work.isBusy(task) || completed || isGone;

  function sendComment() {
    const text = comment.trim();
    setStored(undefined);
    commenting.mutate(addTaskComment(projectId, task, user.id, text, isGone ? name : undefined), {
      isCreation: true,
      createdName: text,
      onStored() {
        const isAll = forgetSent();
        if (isAll) setIsRewriting(false);
        else setStored(text);
        return isAll;
      },
      onSuccess() {
        if (!isGone) return;
        // Renders the emptied form first, since the guard checks for unsaved changes synchronously.
        flushSync(() => undefined);
        showComments();
      },
    });
  }

  const failure = (
    <SpliceErrorAlert
      projectId={projectId}
      assignmentId={task.id}
      error={isLate ? commenting.error : work.errorOf(task)}
    />
  );
  return (
    <>
      <label>
        {t('planning.comment')}
        <TextArea
          rows={2}
          maxLength={4000}
          value={comment}
          readOnly={commenting.isPending}
          onChange={({ target }) => {
            setComment(target.value);
            // Keeps the field visible while the user empties it to start again.
            setIsRewriting(isLate);
          }}
        />
      </label>
      {isLate ? (
        <div className="actions">
          <RunButton
            className="primary"
            disabled={isEmpty}
            isRunning={commenting.isPending}
            onClick={sendComment}
          >
            <MessageSquare size={20} aria-hidden />
            {t('addComment')}
          </RunButton>
          {commenting.isPending && <SavingNote />}
        </div>
      ) : (
        <div className="actions">
          <RunButton disabled={isClosed || startedAt !== null} onClick={() => work.start(task)}>
            <Play size={20} aria-hidden />
            {t('planning.start')}
          </RunButton>
          <RunButton className="primary" disabled={isClosed} onClick={() => setIsAsking(true)}>
            <Check size={20} aria-hidden />
            {t('planning.complete')}
          </RunButton>
        </div>
      )}
      <CreatedNote created={stored === undefined ? undefined : { name: stored }} />
      {failure}
      {isAsking && !completed && (
        <ConfirmDialog
          title={t('planning.complete')}
          busy={work.isBusy(task)}
          onConfirm={() => work.complete(task, () => setIsAsking(false))}
          onCancel={() => setIsAsking(false)}
        >
          <p>{t('ui339.confirmWeld')}</p>
          {work.isBusy(task) && <SavingNote />}
          {failure}
        </ConfirmDialog>
      )}
    </>
  );
}
