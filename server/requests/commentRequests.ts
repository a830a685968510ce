/*
 * Builds the requests to list, add, edit and delete comments, once for each kind of work object.
 * The kinds differ only in their path, the contract for a new comment and the view that shapes the
 * answer; everything else is shared. Comments of all kinds lie together in one map of the project
 * and are picked out by the id of their object. Editing and deleting first go through the same
 * check of who may change a comment.
 */
import type { z } from 'zod';
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { CommentEditInput, KvzCommentInput } from '../../src/core/contracts/kvz.ts';
import { MuffeCommentInput } from '../../src/core/contracts/muffe.ts';
import { PopCommentInput } from '../../src/core/contracts/pops.ts';
import type { WorkObjectKind } from '../../src/core/contracts/work.ts';
import { addComment, type CommentInput } from '../changes/addComment.ts';
import { deleteComment, editComment } from '../changes/changeComment.ts';
import { type ProjectCall, projectRequest, requireAdmin } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { findWorkObject } from '../records/findWorkObject.ts';
import type { CommentRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { kvzCommentView, muffeCommentView, popCommentView } from '../views/commentView.ts';
import { pageOfViews } from '../views/takePage.ts';

/** Comments on KVz, Muffen and POPs. */
export const commentRequests = [
  ...commentsAt('Kvz', '/kvz/:objectId/comments', KvzCommentInput, kvzCommentView),
  ...commentsAt('Muffe', '/muffen/:objectId/comments', MuffeCommentInput, muffeCommentView),
  ...commentsAt('Pop', '/pops/:objectId/comments', PopCommentInput, popCommentView),
];

function commentsAt(
  kind: WorkObjectKind,
  path: `/${string}`,
  contract: z.ZodType<CommentInput>,
  view: (store: Store, project: ProjectRecord, comment: CommentRecord) => unknown,
) {
  return [
    projectRequest(`GET ${path}`, {}, ({ store, project, query, param }) => {
      const id = param('objectId');
      // Without this check, an unknown object would be answered with an empty list, as if it
      // merely had no comments.
      found(findWorkObject(project, { kind, id }));
      // A Map keeps the order of insertion, so reversing the filtered copy puts the newest comment
      // first.
      const comments = [...project.comments.values()].filter(({ objectId }) => objectId === id).reverse();
      return pageOfViews(query, comments, (comment) => view(store, project, comment));
    }),

    projectRequest(`POST ${path}`, {}, ({ store, project, param, read, change }) => {
      const object = { kind, id: param('objectId') };
      return view(store, project, addComment(project, object, change(), read(contract)));
    }),

    projectRequest(`PATCH ${path}/:commentId`, {}, (call) => {
      // The comment and the user's right to change it are checked before the body is read.
      const comment = ownCommentOf(call);
      editComment(call.project, comment, call.change(), call.read(CommentEditInput));
      return view(call.store, call.project, comment);
    }),

    projectRequest(`DELETE ${path}/:commentId`, {}, (call) => {
      // Arguments are evaluated from left to right, so here too the permission is checked before
      // the version is read.
      deleteComment(call.project, ownCommentOf(call), call.change(), call.read(VersionInput).version);
      return {};
    }),
  ];
}

/** Finds a comment that the user may change: their own, or any comment for administrators. */
function ownCommentOf({ project, param, user }: ProjectCall): CommentRecord {
  // The search is limited to the object in the path, so a comment's id is not found under another
  // object.
  const comments = [...project.comments.values()].filter(({ objectId }) => objectId === param('objectId'));
  const comment = found(comments.find(({ id }) => id === param('commentId')));
  // Authors pass without a further check; for anyone else `requireAdmin` decides. A missing
  // comment is reported before this question comes up.
  if (comment.authorId !== user.id) requireAdmin(user);
  return comment;
}
