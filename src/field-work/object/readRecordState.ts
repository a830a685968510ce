import type { OperationType } from '../../core/contracts/operations.ts';
import type { SyncStatus } from '../../offline/offlineTypes.ts';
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
  const isRefused = last !== undefined && last !== shown && classifyOperation(last).requiresAttention;
  return {
    isPending: shown !== undefined && shown.syncStatus !== 'SYNCED',
    ...(isRefused && { refusal: last.syncStatus }),
  };
}
