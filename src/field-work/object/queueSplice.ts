import type { SpliceOperationType } from '../../core/contracts/operations.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import type { FieldWrites } from '../workspace/FieldWrite.ts';

/** Queues a step of a splice, based on the plan that the crew sees. Resolves to whether the step was stored. */
export function queueSplice(
  { queueFieldWrite }: FieldWrites,
  operationType: SpliceOperationType,
  { id, progress, offline }: WorkAssignment,
  showStored?: () => Promise<void>,
): Promise<boolean> {
  const write = {
    operationType,
    objectId: id,
    objectType: 'SpliceAssignment',
    payload: operationType === 'SPLICE_COMPLETE' ? { completed: true } : {},
    baseVersion: progress.version,
    plan: offline?.plan ?? undefined,
  } as const;
  return queueFieldWrite(write, showStored);
}
