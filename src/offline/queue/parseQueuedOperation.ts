import { parseOperationWire } from '../../core/contracts/operations.ts';
import { offlineError } from '../offlineError.ts';
import { type QueuedOperation, SYNC_STATUSES } from '../offlineTypes.ts';
import { classifyOperation, isParked } from './classifyOperation.ts';

/** Checks a stored item. One that this build doesn't understand, written by another, must not be delivered or lost. */
export function parseQueuedOperation(value: unknown): QueuedOperation {
  const item = value as QueuedOperation; // Authenticated as an item; its members are checked here.
  try {
    const isKnown = Number.isSafeInteger(item.localSequence) && SYNC_STATUSES.includes(item.syncStatus);
    if (isKnown) {
      return keepArchived({ ...item, effects: item.effects ?? [], wire: parseOperationWire(item.wire) });
    }
  } catch (error) {
    throw offlineError('OFFLINE_SCHEMA_BLOCKED', error);
  }
  throw offlineError('OFFLINE_SCHEMA_BLOCKED');
}

/** Older builds parked archived items, too, when a project went out of reach: they would stand there as refused. */
function keepArchived(item: QueuedOperation): QueuedOperation {
  const { blockedByDeletion, ...others } = item;
  const before = { ...others, ...blockedByDeletion };
  return isParked(item) && classifyOperation(before).isArchived ? before : item;
}
