import type { OfflineLayer, QueuedOperation } from '../offlineTypes.ts';
import { EMPTY_QUEUE_SUMMARY, type QueueSummary, summarizeQueue } from '../queue/summarizeQueue.ts';
import { useVaultReading } from './useVaultReading.ts';

export interface QueueStatus {
  /** Whether the queue of an open vault has been loaded. */
  readonly ready: boolean;
  readonly summary: QueueSummary;
  /** The operations counted in `summary`. */
  readonly operations: readonly QueuedOperation[];
  /** Whether the latest read failed. `summary` is then from the last successful one. */
  readonly storageError: boolean;
  /** When a sync run last left nothing undelivered; empty if never. */
  readonly lastSuccessAt: string;
}

/** The queue's counters, for components outside the queue screen. */
export function useQueueStatus(viewerId?: string): QueueStatus {
  const { value, hasFailed } = useVaultReading(readQueueStatus, viewerId);
  return {
    ready: value !== undefined && !hasFailed,
    summary: value?.summary ?? EMPTY_QUEUE_SUMMARY,
    operations: value?.operations ?? [],
    storageError: hasFailed,
    lastSuccessAt: value?.lastSuccessAt ?? '',
  };
}

async function readQueueStatus(layer: OfflineLayer) {
  const [operations, status] = await Promise.all([
    layer.listOperations(),
    layer.readVaultRecord('sync', 'status'),
  ]);
  return { operations, summary: summarizeQueue(operations), lastSuccessAt: status?.lastSuccessAt };
}
