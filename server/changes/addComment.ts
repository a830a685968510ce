/*
 * Stores a comment on a work object and logs it. The object, and the work if one is named, are
 * looked up before the comment is built, so a failed lookup leaves no trace in the project.
 */
import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import { findWorkObject, type WorkPoint } from '../records/findWorkObject.ts';
import type { CommentRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';

/**
 * Only the text is required. References that are left out are stored as null.
 */
export type CommentInput = Pick<CommentRecord, 'text'> &
  Partial<Pick<CommentRecord, 'itemCode' | 'checklistCode' | 'workId' | 'assignmentId'>>;

export function addComment(
  project: ProjectRecord,
  object: WorkPoint,
  change: Change,
  input: CommentInput,
): CommentRecord {
  const commented = found(findWorkObject(project, object));
  if (input.workId && 'works' in commented) found(commented.works.find(({ id }) => id === input.workId));
  const comment: CommentRecord = {
    id: change.newId(),
    kind: object.kind,
    objectId: object.id,
    authorId: change.userId,
    createdAt: change.at,
    updatedAt: change.at,
    version: 0,
    text: input.text,
    itemCode: input.itemCode ?? null,
    checklistCode: input.checklistCode ?? null,
    workId: input.workId ?? null,
    assignmentId: input.assignmentId ?? null,
  };
  project.comments.set(comment.id, comment);
  // The log has one code field: the item code if there is one, otherwise the checklist code.
  const changes = { text: comment.text, itemCode: comment.itemCode ?? comment.checklistCode };
  logActivity(project, change, 'COMMENT_CREATED', object.kind, object.id, changes);
  return comment;
}
