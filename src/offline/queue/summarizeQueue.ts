import type { QueuedOperation } from '../offlineTypes.ts';
import { classifyOperation } from './classifyOperation.ts';
import { findAppended } from './findAppended.ts';

export const EMPTY_QUEUE_SUMMARY = {
  total: 0,
  synced: 0,
  pending: 0,
  pendingPhotos: 0,
  activeConflicts: 0,
  genuineRejected: 0,
  retryableErrors: 0,
  attentionCount: 0,
  archivedLegacy: 0,
  archivedCancelled: 0,
  archived: 0,
  unfinished: 0,
};
export type QueueSummary = Readonly<typeof EMPTY_QUEUE_SUMMARY>;

interface Counted {
  /** A weak reference, so that no operations stay in memory after the vault has been locked. */
  readonly operations: WeakRef<readonly QueuedOperation[]>;
  readonly summary: QueueSummary;
}
let latest: Counted | undefined;

/**
 * The counters for every list, badge and warning about the queue. Computed incrementally: callers share the same
 * queue, which mostly just grows.
 */
export function summarizeQueue(operations: readonly QueuedOperation[]): QueueSummary {
  const known = latest?.operations.deref();
  if (latest && known === operations) return latest.summary;
  const added = known && findAppended(known, operations);
  const summary = latest && added ? count(added, latest.summary) : count(operations, EMPTY_QUEUE_SUMMARY);
  latest = { operations: new WeakRef(operations), summary };
  return summary;
}

function count(operations: readonly QueuedOperation[], before: QueueSummary): QueueSummary {
  const summary = { ...before, total: before.total + operations.length };
  for (const operation of operations) {
    const judged = classifyOperation(operation);
    const isPhoto = operation.wire.operationType === 'PHOTO_UPLOAD';
    summary.synced += Number(judged.category === 'SYNCED');
    summary.archived += Number(judged.isArchived);
    summary.archivedLegacy += Number(judged.isArchivedLegacy);
    summary.archivedCancelled += Number(judged.isArchivedCancelled);
    summary.unfinished += Number(judged.category !== 'SYNCED' && !judged.isArchived);
    summary.pending += Number(judged.isPendingSync);
    summary.pendingPhotos += Number(judged.isPendingSync && isPhoto);
    summary.activeConflicts += Number(judged.isActiveConflict);
    summary.genuineRejected += Number(judged.isGenuineRejected);
    summary.retryableErrors += Number(judged.isRetryableError);
    summary.attentionCount += Number(judged.requiresAttention);
  }
  return summary;
}
