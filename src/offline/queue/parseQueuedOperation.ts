import { parseOperationWire } from '../../core/contracts/operations.ts';
import { offlineError } from '../offlineError.ts';
import { type QueuedOperation, SYNC_STATUSES } from '../offlineTypes.ts';
import { classifyOperation, isParked } from './classifyOperation.ts';

/** Checks a stored operation. One that this build doesn't understand, written by another, must not be delivered or lost. */
export function parseQueuedOperation(value: unknown): QueuedOperation {
  const operation = value as QueuedOperation; // Authenticated as an operation; its members are checked here.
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

/** Older builds parked archived operations, too, when a project went out of reach: they would stand there as refused. */
function keepArchived(operation: QueuedOperation): QueuedOperation {
  const { blockedByDeletion, ...others } = operation;
  const before = { ...others, ...blockedByDeletion };
  return isParked(operation) && classifyOperation(before).isArchived ? before : operation;
}
