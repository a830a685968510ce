/*
 * Edits and deletes comments, and logs both at the object the comment belongs to rather than at
 * the comment. Both need the version the user last saw.
 */
import type { CommentEditInput } from '../../src/core/contracts/kvz.ts';
import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import type { CommentRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

/** Changes only the text. A comment can't be moved to another object. */
export function editComment(
  project: ProjectRecord,
  comment: CommentRecord,
  change: Change,
  { version, text }: CommentEditInput,
): void {
  comment.version = nextVersion(comment.version, version);
  const changes = writeFields(comment, change, { text });
  logActivity(project, change, 'COMMENT_UPDATED', comment.kind, comment.objectId, changes);
}

/**
 * Removes the record entirely. Its text goes into the activity log, which is what remains of it in
 * the project.
 */
export function deleteComment(
  project: ProjectRecord,
  comment: CommentRecord,
  change: Change,
  version: number,
): void {
  nextVersion(comment.version, version);
  project.comments.delete(comment.id);
  const changes = { text: comment.text };
  logActivity(project, change, 'COMMENT_DELETED', comment.kind, comment.objectId, changes);
}
