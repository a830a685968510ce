import type { WorkAssignment } from '../../../core/contracts/work.ts';
import type { LatestFieldOperation } from '../../../offline/queue/findLatestIn.ts';
import { blockingCode } from '../../../offline/work/blockingCode.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

export type SpliceState = Pick<SpliceRow, 'state' | 'localPending' | 'waitingOperationId' | 'blockedReason'>;

/** The state of a splice according to the package. With `latest`, queued changes are applied. */
export function readSpliceState(assignment: WorkAssignment, latest?: LatestFieldOperation): SpliceState {
  const { id, progress, local } = assignment;
  const start = latest?.('SPLICE_START', id);
  const completion = latest?.('SPLICE_COMPLETE', id);
  const isCompleted = progress.completed || completion !== undefined;
  const blockedReason = isCompleted ? undefined : blockingCode(assignment);
  const isStarted = progress.startedAt || start;
  const isWaiting = completion !== undefined && completion.syncStatus !== 'SYNCED';
  return {
    state: isCompleted ? 'COMPLETED' : blockedReason ? 'BLOCKED' : isStarted ? 'STARTED' : 'REMAINING',
    localPending:
      local === true || [start, completion].some((queued) => queued && queued.syncStatus !== 'SYNCED'),
    waitingOperationId: isWaiting ? completion.wire.operationId : undefined,
    blockedReason,
  };
}
