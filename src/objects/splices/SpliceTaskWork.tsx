import { Check, Play } from 'lucide-react';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { isAnswerLost } from '../../core/api/sendCreation.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import type { SpliceProgressInput } from '../../core/contracts/splicePlans.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { useKeptInput } from '../../editing/useKeptInput.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { isRefusal } from '../../editing/useShownRecord.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useArrivedComment } from './useArrivedComment.ts';

interface Props {
  readonly projectId: string;
  readonly task: SpliceTask;
  readonly user: Pick<User, 'id'>;
  /** What brings the task. */
  readonly query: ShownQuery;
}

/** Records that a splice is begun, and that it is made, with a comment if there is something to say. */
export function SpliceTaskWork({ projectId, task, user, query }: Props) {
  const { t } = useTexts();
  const { id, progress } = task;
  const { version, completed, startedAt } = progress;
  const write = useServerWrite('spliceWork');
  const [isAsking, setIsAsking] = useState(false);
  const [comment, setComment, endComment] = useKeptInput(
    `splice-comment:${id}`,
    () => '',
    (text) => text.trim() !== '',
  );
  const text = comment.trim();

  // What was sent without an answer shows in the record, and then the failure is none.
  const isLost = isAnswerLost(write.error);
  const error = isLost && write.variables?.body.version !== version ? null : write.error;
  useArrivedComment({ projectId, task, authorId: user.id, text }, isLost && completed, endComment);

  function send(request: ServerWrite, onDone?: () => void) {
    // Also when the screen has gone meanwhile: what is stored must not come back as a draft.
    write.mutateAsync(request).then(onDone, () => query.refetch());
  }

  function start() {
    send(
      serverWrite<VersionInput>('POST', apiPath`/projects/${projectId}/planning/tasks/${id}/start`, {
        version,
      }),
    );
  }

  function complete() {
    const path = apiPath`/projects/${projectId}/splice-assignments/${id}/progress`;
    const body = { version, completed: true, ...(text !== '' && { comment: text }) };
    send(serverWrite<SpliceProgressInput>('PATCH', path, body), () => {
      endComment();
      setIsAsking(false);
    });
  }

  if (completed && text === '') return null;
  const isClosed = write.isPending || completed || isRefusal(query.error);
  return (
    <>
      <label>
        {t('planning.comment')}
        <textarea
          rows={2}
          maxLength={4000}
          value={comment}
          onChange={({ target }) => setComment(target.value)}
        />
      </label>
      <div className="actions">
        <button type="button" disabled={isClosed || startedAt !== null} onClick={start}>
          <Play size={20} aria-hidden />
          {t('planning.start')}
        </button>
        <button type="button" className="primary" disabled={isClosed} onClick={() => setIsAsking(true)}>
          <Check size={20} aria-hidden />
          {t('planning.complete')}
        </button>
      </div>
      <ErrorAlert error={error} />
      {isAsking && !completed && (
        <ConfirmDialog
          title={t('planning.complete')}
          busy={write.isPending}
          onConfirm={complete}
          onCancel={() => setIsAsking(false)}
        >
          <p>{t('ui339.confirmWeld')}</p>
          <ErrorAlert error={error} />
        </ConfirmDialog>
      )}
    </>
  );
}
