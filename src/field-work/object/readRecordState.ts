import type { OperationType } from '../../core/contracts/operations.ts';
import type { QueuedOperation, SyncStatus } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import type { ObjectWork } from './ObjectWork.ts';

/** How far the last entry on a record has got. */
export interface LastEntryState {
  /** Still on the device only. */
  readonly isPending: boolean;
  /** How the server refused it: the shown value is the one from before. */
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

/** What isn't shown and hasn't arrived was refused, or waits for an entry that was. */
function tellRefusal(hidden: QueuedOperation): Pick<LastEntryState, 'refusal'> {
  const { requiresAttention, isPendingSync } = classifyOperation(hidden);
  if (requiresAttention) return { refusal: hidden.syncStatus };
  return isPendingSync ? { refusal: 'CONFLICT' } : {};
}
