import { useRef } from 'react';
import { z } from 'zod';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchAnswer } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { uuid, type VersionInput } from '../../core/contracts/fields.ts';
import type { SpliceProgressInput } from '../../core/contracts/splicePlans.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { ownerOf, spliceTasksQuery } from './spliceTasks.ts';

interface Work {
  readonly projectId: string;
  readonly authorId: string | undefined;
  /** Sent with the next completed splice. */
  readonly comment: string;
  /**
   * Clears the comment once it has been sent, so that no other completion carries it. Text typed since then stays.
   */
  readonly forgetSent: () => void;
}

/** Records that work on splices has started, and that splices are completed. */
export function useSpliceWork({ projectId, authorId, comment, forgetSent }: Work) {
  const write = useServerWrite('spliceWork', { isList: true });

  const lastComment = useRef<{ readonly path: ApiPath; readonly text: string }>(undefined);

  const startPath = ({ id }: SpliceTask) => apiPath`/projects/${projectId}/planning/tasks/${id}/start`;
  const progressPath = ({ id }: SpliceTask) =>
    apiPath`/projects/${projectId}/splice-assignments/${id}/progress`;

  return {
    isSending: write.isPending,
    /**
     * Whether the splice can't be changed right now. While there is a comment, only one splice is sent at a time,
     * so that the comment isn't sent twice.
     */
    isBusy: (task: SpliceTask) =>
      write.isRunning(startPath(task)) ||
      write.isRunning(progressPath(task)) ||
      (write.isPending && comment.trim() !== ''),
    errorOf: ({ id }: SpliceTask) => (write.variables?.path.includes(id) ? write.error : null),
    start(task: SpliceTask) {
      const { id, progress } = task;
      const isStarted = searchTask(projectId, id, ({ startedAt }) => startedAt !== null);
      write.mutate(
        serverWrite<VersionInput>('POST', startPath(task), { version: progress.version }, isStarted, {
          versionOf: progressPath(task),
        }),
      );
    },
    async complete(task: SpliceTask, onDone?: () => void) {
      const path = progressPath(task);
      const typed = comment.trim();
      const last = lastComment.current;
      // After a lost answer, the comment is still in its field, although it may be stored with the other splice.
      const isSent =
        typed !== '' && last?.text === typed && last.path !== path && (await write.mayBeStored(last.path));
      const text = isSent ? '' : typed;
      if (text !== '') lastComment.current = { path, text };
      const body = {
        version: task.progress.version,
        completed: true,
        ...(text !== '' && { comment: text }),
      };
      const search = searchCompletion(projectId, task, { authorId, text });
      write.mutate(serverWrite<SpliceProgressInput>('PATCH', path, body, search), {
        // Called even if the screen has been closed, so that a stored comment doesn't come back as a draft.
        onStored: isSent ? undefined : forgetSent,
        onSuccess: onDone,
      });
    },
  };
}

type Progress = SpliceTask['progress'];

function searchTask(projectId: string, taskId: string, isWritten: (progress: Progress) => boolean) {
  return searchAnswer(spliceTasksQuery(projectId), (tasks) => {
    const task = tasks.find(({ id }) => id === taskId);
    return task && isWritten(task.progress) ? task : undefined;
  });
}

const Comments = z.object({
  items: z.array(
    z.object({ text: z.string(), assignmentId: uuid.nullable(), author: z.object({ id: uuid }) }),
  ),
});

/**
 * Searches for a completion whose answer was lost. Another user may have completed the splice, so a completion with
 * a comment only counts as stored if the comment is stored, too.
 */
function searchCompletion(
  projectId: string,
  task: SpliceTask,
  { authorId, text }: { readonly authorId: string | undefined; readonly text: string },
): PrepareSearch {
  const isCompleted = searchTask(projectId, task.id, ({ completed }) => completed);
  if (text === '') return isCompleted;
  const { kind, id } = ownerOf(task);
  const path = apiPath`/projects/${projectId}/${kind === 'Pop' ? 'pops' : 'muffen'}/${id}`;
  const comments = readQuery(
    queryKeys.comments(path, 1),
    joinPaths(path, apiPath`/comments?page=1`),
    Comments,
  );
  const hasComment = searchAnswer(comments, ({ items }) =>
    items.find(
      (stored) => stored.assignmentId === task.id && stored.author.id === authorId && stored.text === text,
    ),
  );
  return async (cache, write) => {
    const [findTask, findComment] = [await isCompleted(cache, write), await hasComment(cache, write)];
    return async () => (await findTask?.()) && findComment?.();
  };
}
