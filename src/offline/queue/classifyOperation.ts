import type { DeliveryState, QueuedOperation } from '../offlineTypes.ts';

/** Automatic sync runs give up on an operation after this many failures. */
export const AUTOMATIC_TRIES = 5;

/** Error codes of operations that were discarded or became redundant. Only older builds wrote the last one. */
const NEEDLESS = ['OFFLINE_CANCELLED', 'OFFLINE_REPLACED', 'OFFLINE_HELD'];

export type QueueCategory =
  'SYNCED' | 'ARCHIVED_LEGACY' | 'ARCHIVED_CANCELLED' | 'CONFLICT' | 'REJECTED' | 'RETRYABLE' | 'PENDING';

const NO_FLAGS = {
  isArchived: false,
  isArchivedLegacy: false,
  isArchivedCancelled: false,
  isPendingLegacyDismissal: false,
  isActiveConflict: false,
  isGenuineRejected: false,
  isRetryableError: false,
  isPendingSync: false,
  canAutoRetry: false,
  showInConflictsTab: false,
  requiresAttention: false,
  triggersHeaderWarning: false,
};
const NEEDS_PERSON = { showInConflictsTab: true, requiresAttention: true, triggersHeaderWarning: true };

export type OperationClass = Readonly<typeof NO_FLAGS> & { readonly category: QueueCategory };

type Judged = Pick<QueuedOperation, 'syncStatus' | 'lastError' | 'retryCount' | 'wire'>;

/** Assigns an operation to its category, and to the lists and counters that include it. */
export function classifyOperation(operation: Judged): OperationClass {
  const { syncStatus, retryCount, wire } = operation;
  const as = (category: QueueCategory, flags: Partial<typeof NO_FLAGS> = {}) => ({
    ...NO_FLAGS,
    ...flags,
    category,
  });
  if (syncStatus === 'SYNCED') return as('SYNCED');
  if (isArchivedLegacy(operation)) {
    return as('ARCHIVED_LEGACY', { isArchived: true, isArchivedLegacy: true });
  }
  if (isArchivedCancelled(operation)) {
    return as('ARCHIVED_CANCELLED', { isArchived: true, isArchivedCancelled: true });
  }
  if (wire.operationType === 'KVZ_READY') {
    return as('CONFLICT', { ...NEEDS_PERSON, isPendingLegacyDismissal: true, isActiveConflict: true });
  }
  switch (syncStatus) {
    case 'CONFLICT':
      return as('CONFLICT', { ...NEEDS_PERSON, isActiveConflict: true });
    case 'REJECTED':
      return as('REJECTED', { ...NEEDS_PERSON, isGenuineRejected: true });
    case 'RETRYABLE_ERROR': {
      const canAutoRetry = retryCount < AUTOMATIC_TRIES;
      return as('RETRYABLE', { ...NEEDS_PERSON, isPendingSync: true, isRetryableError: true, canAutoRetry });
    }
    default:
      return as('PENDING', { isPendingSync: true, canAutoRetry: true });
  }
}

/** Whether the operation is a "KVZ ready" of an older build that the user has dismissed. */
export function isArchivedLegacy({ syncStatus, lastError, wire }: Judged): boolean {
  return (
    syncStatus === 'REJECTED' &&
    wire.operationType === 'KVZ_READY' &&
    lastError === 'LEGACY_OPERATION_DEPRECATED'
  );
}

/** Whether the operation was discarded by the user or became redundant. */
export function isArchivedCancelled({ syncStatus, lastError }: Pick<Judged, 'syncStatus' | 'lastError'>) {
  return syncStatus === 'REJECTED' && NEEDLESS.includes(lastError ?? '');
}

/** Whether the operation only waits for its project to return from the trash or to become accessible again. */
export function isParked({
  lastError,
  blockedByDeletion,
}: Pick<QueuedOperation, 'lastError' | 'blockedByDeletion'>): boolean {
  return (
    lastError === 'PROJECT_DELETED' ||
    (lastError === 'OFFLINE_ACCESS_REVOKED' && blockedByDeletion !== undefined)
  );
}

/**
 * Whether the operation was refused by the server or the device, discarded, or replaced by a new entry. One parked
 * with a deleted project doesn't count, one parked for lack of access does.
 */
export function hasServerRefused({
  syncStatus,
  lastError,
}: Pick<Judged, 'syncStatus' | 'lastError'>): boolean {
  return syncStatus === 'REJECTED' || (syncStatus === 'CONFLICT' && lastError !== 'PROJECT_DELETED');
}

/** Whether the operation was discarded after a delivery attempt, so that the server may have applied it anyway. */
export function mayArriveThoughDiscarded(operation: Judged): boolean {
  return isArchivedCancelled(operation) && operation.retryCount > 0;
}

export function isToBeSent({ syncStatus }: Pick<DeliveryState, 'syncStatus'>): boolean {
  return syncStatus === 'PENDING' || syncStatus === 'SYNCING' || syncStatus === 'RETRYABLE_ERROR';
}

/** Whether the server may already have the operation. If so, it must never be resent with other content. */
export function mayBeKnown({ syncStatus, retryCount, lastError }: DeliveryState): boolean {
  return syncStatus !== 'PENDING' || retryCount > 0 || lastError !== null;
}
