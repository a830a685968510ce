import type { OperationWire } from '../../core/contracts/operations.ts';
import type { QueuedOperation } from '../offlineTypes.ts';

const LONGEST_COMMENT = 1000;

type Refused = Pick<QueuedOperation, 'wire' | 'lastError'>;

/** Whether the photographed work isn't there any more: the plan of the splice or the cable has been replaced. */
export function isPhotoOfGoneWork({ wire, lastError }: Refused): boolean {
  if (wire.operationType !== 'PHOTO_UPLOAD') return false;
  const isOfDirection = wire.payload.scope.type === 'MUFFE_DIRECTION';
  return lastError === 'PHOTO_WORK_CHANGED' || (isOfDirection && lastError === 'PHOTO_SCOPE_INVALID');
}

/**
 * What another try has to send. A photo whose work is gone stays a proof for its closure or POP, and its comment says of
 * which pair or cable.
 */
export function adaptToRefusal(
  operation: Refused & Pick<QueuedOperation, 'splice' | 'cable'>,
): OperationWire {
  const { wire, splice, cable } = operation;
  if (wire.operationType !== 'PHOTO_UPLOAD' || !isPhotoOfGoneWork(operation)) return wire;
  const comment = [splice?.pair, cable?.name, wire.payload.comment].filter(Boolean).join(': ');
  return {
    ...wire,
    payload: {
      ...wire.payload,
      scope: { type: 'GENERAL' },
      taskId: wire.objectId,
      comment: comment.length <= LONGEST_COMMENT ? comment : wire.payload.comment,
    },
  };
}
