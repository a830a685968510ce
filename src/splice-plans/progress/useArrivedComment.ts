import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { z } from 'zod';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { pageOf, uuid } from '../../core/contracts/fields.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { ownerOf } from './spliceTasks.ts';

interface Written {
  readonly projectId: string;
  /** The completed splice of which nobody knows who has completed it; none while there is no doubt. */
  readonly task: SpliceTask | undefined;
  readonly authorId: string | undefined;
  readonly text: string;
}

const CommentPage = pageOf(
  z.object({ text: z.string(), assignmentId: uuid.nullable(), author: z.object({ id: uuid }) }),
);

/**
 * For a completion whose answer got lost, on a splice that is made by now: it may have been a colleague's. Only when the
 * comment that went with it stands at the object has it arrived. Tells whether that is still to be found out.
 */
export function useArrivedComment({ projectId, task, authorId, text }: Written, onArrived: () => void) {
  const owner = task && ownerOf(task);
  const path =
    owner?.kind === 'Pop'
      ? apiPath`/projects/${projectId}/pops/${owner.id}`
      : apiPath`/projects/${projectId}/muffen/${owner?.id ?? '-'}`;
  const isInDoubt = task !== undefined && text !== '';
  const { data: hasArrived, isPending } = useQuery({
    ...readQuery(queryKeys.comments(path, 1), joinPaths(path, apiPath`/comments?page=1`), CommentPage),
    enabled: isInDoubt,
    staleTime: 0,
    refetchInterval: repeatAfterFailure,
    select: ({ items }) =>
      items.some(
        (comment) =>
          comment.assignmentId === task?.id && comment.author.id === authorId && comment.text === text,
      ),
  });
  const tell = useEffectEvent(onArrived);
  useEffect(() => {
    if (isInDoubt && hasArrived) tell();
  }, [isInDoubt, hasArrived]);
  return isInDoubt && isPending;
}
