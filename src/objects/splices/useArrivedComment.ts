import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { z } from 'zod';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { pageOf, uuid } from '../../core/contracts/fields.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { muffePath } from '../muffe/muffePath.ts';
import { popPath } from '../pop/popPath.ts';
import { ownerOf } from './spliceTasks.ts';

interface Written {
  readonly projectId: string;
  readonly task: SpliceTask;
  readonly authorId: string;
  readonly text: string;
}

const CommentPage = pageOf(
  z.object({ text: z.string(), assignmentId: uuid.nullable(), author: z.object({ id: uuid }) }),
);

/**
 * For a completion whose answer got lost, on a splice that is made by now: it may have been a colleague's. Only when the
 * comment that went with it stands at the object has it arrived.
 */
export function useArrivedComment(written: Written, isInDoubt: boolean, onArrived: () => void): void {
  const { projectId, task, authorId, text } = written;
  const { kind, id } = ownerOf(task);
  const owner = kind === 'Pop' ? popPath({ projectId, id }) : muffePath({ projectId, id });
  const { data: hasArrived = false } = useQuery({
    ...readQuery(queryKeys.comments(owner, 1), joinPaths(owner, apiPath`/comments?page=1`), CommentPage),
    enabled: isInDoubt && text !== '',
    staleTime: 0,
    refetchInterval: repeatAfterFailure,
    select: ({ items }) =>
      items.some(
        (comment) =>
          comment.assignmentId === task.id && comment.author.id === authorId && comment.text === text,
      ),
  });
  const tell = useEffectEvent(onArrived);
  useEffect(() => {
    if (isInDoubt && hasArrived) tell();
  }, [isInDoubt, hasArrived]);
}
