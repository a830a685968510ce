import type { OperationWire } from '../../core/contracts/operations.ts';
import type { QueuedOperation } from '../offlineTypes.ts';

const LONGEST_COMMENT = 1000;

/**
 * What another try has to send. The plan of a photographed splice has been replaced: the photo stays a proof for its
 * closure or POP, and its comment says of which pair.
 */
export function adaptToRefusal({
  wire,
  lastError,
  splice,
}: Pick<QueuedOperation, 'wire' | 'lastError' | 'splice'>): OperationWire {
  if (wire.operationType !== 'PHOTO_UPLOAD' || lastError !== 'PHOTO_WORK_CHANGED') return wire;
  const comment = [splice?.pair, wire.payload.comment].filter(Boolean).join(': ');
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
