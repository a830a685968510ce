import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { ownerOf } from '../../splice-plans/progress/spliceTasks.ts';
import { addMuffeComment } from '../muffe/addMuffeComment.ts';
import { muffePath } from '../muffe/muffePath.ts';
import { addPopComment } from '../pop/addPopComment.ts';

/** The write that adds a comment on a splice. It is stored at the closure or POP of the splice. */
export function addTaskComment(
  projectId: string,
  task: SpliceTask,
  authorId: string,
  text: string,
): ServerWrite {
  const { kind, id } = ownerOf(task);
  if (kind === 'Pop') return addPopComment({ projectId, id }, authorId, { text, assignmentId: task.id });
  const path = joinPaths(muffePath({ projectId, id }), apiPath`/comments`);
  return addMuffeComment(path, authorId, text, `assignment:${task.id}`);
}
