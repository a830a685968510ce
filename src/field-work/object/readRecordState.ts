import type { OperationType } from '../../core/contracts/operations.ts';
import type { QueuedOperation, SyncStatus } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import type { ObjectWork } from './ObjectWork.ts';

/** The delivery state of the last entry for a record. */
export interface LastEntryState {
  /** Whether the shown value is only on the device so far. */
  readonly isPending: boolean;
  /** Set if the entry was refused. The screen then still shows the value from before the entry. */
  readonly refusal?: SyncStatus;
}

export function readRecordState(
  { latest, recorded }: Pick<ObjectWork, 'latest' | 'recorded'>,
  operationType: OperationType,
  recordId: string,
  code?: string,
): LastEntryState {
  const shown = latest(operationType, recordId, code);
  const last = recorded(operationType, recordId, code);
  return {
    isPending: shown !== undefined && shown.syncStatus !== 'SYNCED',
    ...(last && last !== shown && tellRefusal(last)),
  };
}

/** An entry that is neither shown nor delivered has been refused, or depends on a refused one. */
function tellRefusal(hidden: QueuedOperation): Pick<LastEntryState, 'refusal'> {
  const { requiresAttention, isPendingSync } = classifyOperation(hidden);
  if (requiresAttention) return { refusal: hidden.syncStatus };
  return isPendingSync ? { refusal: 'CONFLICT' } : {};
}
