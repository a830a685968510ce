import { parseOperationWire } from '../../core/contracts/operations.ts';
import { offlineError } from '../offlineError.ts';
import { type QueuedOperation, SYNC_STATUSES } from '../offlineTypes.ts';
import { classifyOperation, isParked } from './classifyOperation.ts';

/** Validates a stored operation. Throws for formats unknown to this build, so that none is sent or lost. */
export function parseQueuedOperation(value: unknown): QueuedOperation {
  // The cast is safe: decryption verifies the record's kind, and the members are validated below.
  const operation = value as QueuedOperation;
  try {
    const isKnown =
      Number.isSafeInteger(operation.localSequence) && SYNC_STATUSES.includes(operation.syncStatus);
    if (isKnown) {
      return keepArchived({
        ...operation,
        effects: operation.effects ?? [],
        wire: parseOperationWire(operation.wire),
      });
    }
  } catch (error) {
    throw offlineError('OFFLINE_SCHEMA_BLOCKED', error);
  }
  throw offlineError('OFFLINE_SCHEMA_BLOCKED');
}

/** Restores archived operations that older builds parked by mistake: they would show as refused. */
function keepArchived(operation: QueuedOperation): QueuedOperation {
  const { blockedByDeletion, ...others } = operation;
  const before = { ...others, ...blockedByDeletion };
  return isParked(operation) && classifyOperation(before).isArchived ? before : operation;
}
