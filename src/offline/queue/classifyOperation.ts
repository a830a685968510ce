import type { DeliveryState, QueuedOperation } from '../offlineTypes.ts';

/** Automatic runs give an operation up after so many failures. */
export const AUTOMATIC_TRIES = 5;

/** Why an archived operation isn't sent any more. The last one only older builds have noted. */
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

/** Where an operation shows and what it counts as. */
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

/** A "KVZ ready" of an older build that somebody dismissed. */
export function isArchivedLegacy({ syncStatus, lastError, wire }: Judged): boolean {
  return (
    syncStatus === 'REJECTED' &&
    wire.operationType === 'KVZ_READY' &&
    lastError === 'LEGACY_OPERATION_DEPRECATED'
  );
}

/** Discarded by its user, or needless since. */
export function isArchivedCancelled({ syncStatus, lastError }: Pick<Judged, 'syncStatus' | 'lastError'>) {
  return syncStatus === 'REJECTED' && NEEDLESS.includes(lastError ?? '');
}

/** Whether it only waits until its project is there again, be it in the trash or out of this user's reach. */
export function isParked({
  lastError,
  blockedByDeletion,
}: Pick<QueuedOperation, 'lastError' | 'blockedByDeletion'>): boolean {
  return (
    lastError === 'PROJECT_DELETED' ||
    (lastError === 'OFFLINE_ACCESS_REVOKED' && blockedByDeletion !== undefined)
  );
}

/** What is parked with its deleted project only waits for the project's return. */
export function hasServerRefused({
  syncStatus,
  lastError,
}: Pick<Judged, 'syncStatus' | 'lastError'>): boolean {
  return syncStatus === 'REJECTED' || (syncStatus === 'CONFLICT' && lastError !== 'PROJECT_DELETED');
}

/** It was on its way when somebody discarded it: the server may have it all the same. */
export function mayArriveThoughDiscarded(operation: Judged): boolean {
  return isArchivedCancelled(operation) && operation.retryCount > 0;
}

/** Whether a run may send the operation, or send it again. */
export function isToBeSent({ syncStatus }: Pick<DeliveryState, 'syncStatus'>): boolean {
  return syncStatus === 'PENDING' || syncStatus === 'SYNCING' || syncStatus === 'RETRYABLE_ERROR';
}

/** Whether the server may know it already: then it must never come again with other content. */
export function mayBeKnown({ syncStatus, retryCount, lastError }: DeliveryState): boolean {
  return syncStatus !== 'PENDING' || retryCount > 0 || lastError !== null;
}
