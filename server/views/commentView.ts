import type { KvzComment } from '../../src/core/contracts/kvz.ts';
import type { MuffeComment } from '../../src/core/contracts/muffe.ts';
import type { PopComment } from '../../src/core/contracts/pops.ts';
import type { CommentRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { describePoint } from './describePoint.ts';
import { userRef } from './people.ts';

export function kvzCommentView(store: Store, _: ProjectRecord, comment: CommentRecord): KvzComment {
  const { itemCode } = comment;
  return { ...commonView(store, comment), item: itemCode && { code: itemCode } };
}

export function muffeCommentView(store: Store, project: ProjectRecord, comment: CommentRecord): MuffeComment {
  const { objectId: muffeId, checklistCode, workId, assignmentId } = comment;
  const workLabel = directionLabel(project, muffeId, workId);
  return { ...commonView(store, comment), muffeId, checklistCode, workId, assignmentId, workLabel };
}

export function popCommentView(store: Store, _: ProjectRecord, comment: CommentRecord): PopComment {
  return { ...commonView(store, comment), assignmentId: comment.assignmentId };
}

function commonView(store: Store, { id, text, version, createdAt, updatedAt, authorId }: CommentRecord) {
  return { id, text, version, createdAt, updatedAt, author: userRef(store, authorId) };
}

/** Null for a comment about something else, and once the direction is gone. */
function directionLabel(project: ProjectRecord, muffeId: string, workId: string | null): string | null {
  const direction = project.muffen.get(muffeId)?.works.find(({ id }) => id === workId);
  const cable = project.cables.get(direction?.cableId ?? '');
  const opposite = cable?.ends.find(({ point }) => point.id !== muffeId);
  if (cable === undefined || opposite === undefined) return null;
  return `${cable.lineIdentifier} · ${describePoint(project, opposite.point).label}`;
}
