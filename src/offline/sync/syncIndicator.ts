import type { QueueSummary } from '../queue/summarizeQueue.ts';

export type SyncIndicatorKind = 'offline' | 'syncing' | 'error' | 'pending' | 'synced' | 'unknown';
export type SyncWarningSource =
  'ACTIVE_CONFLICT' | 'GENUINE_REJECTED' | 'RETRYABLE_ERROR' | 'CONNECTIVITY_ERROR' | 'STORAGE_READ_ERROR';

export interface SyncIndicatorInput {
  readonly online: boolean;
  readonly syncing: boolean;
  /** Whether the queue has been loaded. */
  readonly ready: boolean;
  readonly serverReachable: boolean;
  readonly connectivityError: string | null;
  /** Whether the last read of the queue failed. */
  readonly storageError: boolean;
  readonly summary: QueueSummary;
}

export interface SyncIndicator {
  readonly kind: SyncIndicatorKind;
  readonly hasWarning: boolean;
  readonly warningCount: number;
  readonly warningSources: readonly SyncWarningSource[];
}

/** The sync state shown in the header. */
export function syncIndicator(input: SyncIndicatorInput): SyncIndicator {
  const { summary, storageError } = input;
  const sources: [source: SyncWarningSource, isActive: boolean][] = [
    ['ACTIVE_CONFLICT', summary.activeConflicts > 0],
    ['GENUINE_REJECTED', summary.genuineRejected > 0],
    ['RETRYABLE_ERROR', summary.retryableErrors > 0],
    ['CONNECTIVITY_ERROR', Boolean(input.connectivityError)],
    ['STORAGE_READ_ERROR', storageError],
  ];
  const warningSources = sources.filter(([, isActive]) => isActive).map(([source]) => source);
  const kind = chooseKind(input, warningSources.length > 0);
  return {
    kind,
    hasWarning: kind === 'error',
    warningCount: summary.attentionCount + Number(storageError),
    warningSources,
  };
}

function chooseKind(input: SyncIndicatorInput, hasWarning: boolean): SyncIndicatorKind {
  if (!input.online) return 'offline';
  if (input.syncing) return 'syncing';
  if (hasWarning) return 'error';
  if (input.summary.pending > 0) return 'pending';
  return input.ready && input.serverReachable ? 'synced' : 'unknown';
}
