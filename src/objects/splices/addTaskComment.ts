import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { ownerOf } from '../../splice-plans/progress/spliceTasks.ts';
import { addMuffeComment } from '../muffe/addMuffeComment.ts';
import { muffePath } from '../muffe/muffePath.ts';
import { addPopComment } from '../pop/addPopComment.ts';

const LONGEST_COMMENT = 4000;

/**
 * The write that adds a comment on a splice. It is stored at the closure or POP of the splice. `formerName` is the name
 * of a splice that no longer exists, because its plan was replaced. The comment then starts with this name, unless that
 * would make it too long.
 */
export function addTaskComment(
  projectId: string,
  task: SpliceTask,
  authorId: string,
  typed: string,
  formerName?: string,
): ServerWrite {
  const { kind, id } = ownerOf(task);
  const named = formerName === undefined ? typed : `${formerName}: ${typed}`;
  const text = named.length > LONGEST_COMMENT ? typed : named;
  const assignmentId = formerName === undefined ? task.id : null;
  if (kind === 'Pop') return addPopComment({ projectId, id }, authorId, { text, assignmentId });
  const path = joinPaths(muffePath({ projectId, id }), apiPath`/comments`);
  return addMuffeComment(path, authorId, text, assignmentId ? `assignment:${assignmentId}` : '');
}
