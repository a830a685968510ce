import type { OperationWire } from '../../core/contracts/operations.ts';
import type { QueuedOperation } from '../offlineTypes.ts';

const LONGEST_PHOTO_COMMENT = 1000;
const LONGEST_COMMENT = 4000;

type Refused = Pick<QueuedOperation, 'wire' | 'lastError' | 'splice' | 'cable'>;

/**
 * Whether a photo or comment can be kept although the splice or cable that it refers to no longer exists, because
 * the splice plan or the cable has been replaced.
 */
export function canOutliveWork(operation: Refused): boolean {
  return isPhotoOfGoneWork(operation) || (isCommentOfGoneWork(operation) && !isTooLongToMove(operation));
}

/** Whether a comment on work that no longer exists is too long to also name that work in its text. */
export function isTooLongToMove(operation: Refused): boolean {
  const { wire } = operation;
  if (wire.operationType !== 'COMMENT' || !isCommentOfGoneWork(operation)) return false;
  return nameWork(operation, wire.payload.text).length > LONGEST_COMMENT;
}

/**
 * The operation to send on a retry. A photo or comment on a splice or cable that no longer exists is moved to the
 * closure or POP, and its text names the splice or cable.
 */
export function adaptToRefusal(operation: Refused): OperationWire {
  const { wire } = operation;
  if (!canOutliveWork(operation)) return wire;
  if (wire.operationType === 'COMMENT') {
    const { plan: _gone, ...lasting } = wire;
    return { ...lasting, payload: { text: nameWork(operation, wire.payload.text) } };
  }
  if (wire.operationType !== 'PHOTO_UPLOAD') return wire;
  const comment = nameWork(operation, wire.payload.comment);
  return {
    ...wire,
    payload: {
      ...wire.payload,
      scope: { type: 'GENERAL' },
      taskId: wire.objectId,
      comment: comment.length <= LONGEST_PHOTO_COMMENT ? comment : wire.payload.comment,
    },
  };
}

function isPhotoOfGoneWork({ wire, lastError }: Refused): boolean {
  if (wire.operationType !== 'PHOTO_UPLOAD') return false;
  const isOfDirection = wire.payload.scope.type === 'MUFFE_DIRECTION';
  return lastError === 'PHOTO_WORK_CHANGED' || (isOfDirection && lastError === 'PHOTO_SCOPE_INVALID');
}

function isCommentOfGoneWork({ wire, lastError }: Refused): boolean {
  if (wire.operationType !== 'COMMENT') return false;
  const { assignmentId, workId } = wire.payload;
  const isOfWork = assignmentId !== undefined || workId !== undefined;
  return isOfWork && (lastError === 'OFFLINE_PLAN_CHANGED' || lastError === 'NOT_FOUND');
}

function nameWork({ splice, cable }: Refused, text: string): string {
  return [splice?.pair, cable?.name, text].filter(Boolean).join(': ');
}
