import type { OfflineLayer, QueuedOperation } from '../offlineTypes.ts';
import { EMPTY_QUEUE_SUMMARY, type QueueSummary, summarizeQueue } from '../queue/summarizeQueue.ts';
import { useVaultReading } from './useVaultReading.ts';

export interface QueueStatus {
  /** The queue of an open vault has been read. */
  readonly ready: boolean;
  readonly summary: QueueSummary;
  /** What is counted there. */
  readonly operations: readonly QueuedOperation[];
  /** The latest reading failed; the counters are those of the last good one. */
  readonly storageError: boolean;
  /** When a run last left nothing unfinished; empty when none has. */
  readonly lastSuccessAt: string;
}

/** The counters of the queue, for whatever shows them outside the queue itself. */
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
