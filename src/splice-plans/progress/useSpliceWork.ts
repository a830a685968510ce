import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import type { SpliceProgressInput } from '../../core/contracts/splicePlans.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useArrivedComment } from './useArrivedComment.ts';

interface Work {
  readonly projectId: string;
  /** Those that are shown, as they are now. */
  readonly tasks: readonly SpliceTask[];
  /** What brings them. */
  readonly query: ShownQuery;
  readonly authorId: string | undefined;
  /** Goes with the next completion. */
  readonly comment: string;
  /** Once a completion has carried the comment, no other may. */
  readonly endComment: () => void;
}

/** Records that splices are begun, and that they are made. */
export function useSpliceWork({ projectId, tasks, query, authorId, comment, endComment }: Work) {
  const write = useServerWrite('spliceWork');
  const [sent, setSent] = useState<SpliceTask>();
  const text = comment.trim();

  // What was sent without an answer shows in the record, and then the failure is none.
  const now = tasks.find(({ id }) => id === sent?.id);
  const hasArrived = isAnswerLost(write.error) && now?.progress.version !== sent?.progress.version;
  const isUnclear = useArrivedComment(
    { projectId, task: hasArrived && now?.progress.completed ? now : undefined, authorId, text },
    endComment,
  );

  function send(task: SpliceTask, request: ServerWrite, onDone?: () => void) {
    setSent(task);
    // Also when the screen has gone meanwhile: what is stored must not come back as a draft.
    write.mutateAsync(request).then(onDone, () => query.refetch());
  }

  return {
    isBusy: write.isPending || isUnclear,
    errorOf: ({ id }: SpliceTask) => (hasArrived || id !== sent?.id ? null : write.error),
    start(task: SpliceTask) {
      const path = apiPath`/projects/${projectId}/planning/tasks/${task.id}/start`;
      send(task, serverWrite<VersionInput>('POST', path, { version: task.progress.version }));
    },
    complete(task: SpliceTask, onDone?: () => void) {
      const path = apiPath`/projects/${projectId}/splice-assignments/${task.id}/progress`;
      const { version } = task.progress;
      const body = { version, completed: true, ...(text !== '' && { comment: text }) };
      send(task, serverWrite<SpliceProgressInput>('PATCH', path, body), () => {
        endComment();
        onDone?.();
      });
    },
  };
}
