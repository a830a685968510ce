import { expect, test } from 'vitest';
import type { QueuedOperation } from '../offlineTypes.ts';
import { syncIndicator } from '../sync/syncIndicator.ts';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { EMPTY_QUEUE_SUMMARY, type QueueSummary, summarizeQueue } from './summarizeQueue.ts';

const refused = { syncStatus: 'REJECTED' } as const;

test.each<
  [state: Partial<QueuedOperation>, operationType: 'COMMENT' | 'KVZ_READY', counted: Partial<QueueSummary>]
>([
  [{ syncStatus: 'SYNCED' }, 'KVZ_READY', { synced: 1 }],
  [{ syncStatus: 'SYNCING' }, 'COMMENT', { pending: 1, unfinished: 1 }],
  [{ syncStatus: 'CONFLICT' }, 'COMMENT', { activeConflicts: 1, attentionCount: 1, unfinished: 1 }],
  [{ syncStatus: 'PENDING' }, 'KVZ_READY', { activeConflicts: 1, attentionCount: 1, unfinished: 1 }],
  [
    { ...refused, lastError: 'INVALID_REQUEST' },
    'COMMENT',
    { genuineRejected: 1, attentionCount: 1, unfinished: 1 },
  ],
  [
    { syncStatus: 'RETRYABLE_ERROR' },
    'COMMENT',
    { pending: 1, retryableErrors: 1, attentionCount: 1, unfinished: 1 },
  ],
  [{ ...refused, lastError: 'OFFLINE_CANCELLED' }, 'COMMENT', { archived: 1, archivedCancelled: 1 }],
  // Only operations of older builds can be in these states.
  [{ ...refused, lastError: 'OFFLINE_HELD' }, 'COMMENT', { archived: 1, archivedCancelled: 1 }],
  [{ ...refused, lastError: 'LEGACY_OPERATION_DEPRECATED' }, 'KVZ_READY', { archived: 1, archivedLegacy: 1 }],
])('counts an operation with %o and the type %s', (state, operationType, counted) => {
  const payload = operationType === 'COMMENT' ? { text: 'Rain' } : { completed: true };
  const item = testOperation(
    1,
    { operationType, objectType: 'Kvz', objectId: testId('kvz'), payload },
    state,
  );
  expect(summarizeQueue([item])).toEqual({ ...EMPTY_QUEUE_SUMMARY, total: 1, ...counted });
});

test.each([
  [{ online: false, summary: { activeConflicts: 1 } }, 'offline'],
  [{ syncing: true, summary: { activeConflicts: 1 } }, 'syncing'],
  [{ summary: { retryableErrors: 1, pending: 1 } }, 'error'],
  [{ connectivityError: 'SERVER_ERROR' }, 'error'],
  [{ storageError: true }, 'error'],
  [{ summary: { pending: 1 } }, 'pending'],
  [{}, 'synced'],
  [{ serverReachable: false }, 'unknown'],
])('with %o, the sync indicator shows "%s"', (input, kind) => {
  const summary = { ...EMPTY_QUEUE_SUMMARY, ...('summary' in input ? input.summary : {}) };
  const calm = {
    online: true,
    syncing: false,
    ready: true,
    serverReachable: true,
    connectivityError: null,
    storageError: false,
  };
  expect(syncIndicator({ ...calm, ...input, summary }).kind).toBe(kind);
});
