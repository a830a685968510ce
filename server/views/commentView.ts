/*
 * Shapes stored comments for the three kinds of object that have them. Each exported function
 * starts from the same common fields and adds what its kind needs: a checklist item, a splice, or
 * a direction with its label. Only the label needs the project, since it is built from the Muffe's
 * directions, the cable and the point at its other end.
 */
import type { KvzComment } from '../../src/core/contracts/kvz.ts';
import type { MuffeComment } from '../../src/core/contracts/muffe.ts';
import type { PopComment } from '../../src/core/contracts/pops.ts';
import { findCable } from '../records/findCable.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CommentRecord } from '../records/notes.ts';
import { oppositePoint } from '../records/oppositePoint.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { describePoint } from './describePoint.ts';
import { userRef } from './people.ts';

/**
 * The project isn't used here, but the parameter keeps the signature equal to that of the other
 * two functions. A comment without an item code passes that empty value on instead of an object.
 */
export function kvzCommentView(store: Store, _: ProjectRecord, comment: CommentRecord): KvzComment {
  const { itemCode } = comment;
  return { ...commonView(store, comment), item: itemCode && { code: itemCode } };
}

/**
 * A comment's `objectId` is taken as the id of a Muffe, so this must only get comments that belong
 * to one.
 */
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

/** Null if the comment isn't about a direction. A cable that no longer ends here is called by its own name. */
function directionLabel(project: ProjectRecord, muffeId: string, workId: string | null): string | null {
  // The defaults let an unknown Muffe pass as one without directions.
  const { works = [], formerWorks = [] } = project.muffen.get(muffeId) ?? {};
  // Former directions are searched first, so they win if an id is in both lists.
  const former = formerWorks.find(({ id }) => id === workId);
  const direction = former ?? works.find(({ id }) => id === workId);
  const cable = findCable(project, direction?.cableId ?? '');
  if (cable === undefined) return null;
  // A former direction keeps its own target, because the cable's present ends no longer tell where
  // it led from here. For a current one, the target is the cable's other end.
  const target = former?.target ?? oppositePoint(cable, muffeId);
  const name = former ? nameCable(cable) : cable.lineIdentifier;
  return `${name} · ${describePoint(project, target).label}`;
}
