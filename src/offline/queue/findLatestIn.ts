import type { OperationType, OperationWire } from '../../core/contracts/operations.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findQueuedOperations } from './findQueuedOperations.ts';

export type LatestFieldOperation = <Type extends OperationType>(
  operationType: Type,
  objectId: string,
  /** Only for a checklist item. */
  code?: string,
) => OperationOf<Type> | undefined;

type OperationOf<Type extends OperationType> = QueuedOperation & {
  readonly wire: Extract<OperationWire, { operationType: Type }>;
};

/** Finds the latest operation of a type on a record. Expects the operations ordered by `localSequence`. */
export function findLatestIn(operations: readonly QueuedOperation[]): LatestFieldOperation {
  return <Type extends OperationType>(operationType: Type, objectId: string, code?: string) =>
    findQueuedOperations(operations, objectId).findLast(
      ({ wire }) => isOfType(wire, operationType) && (code === undefined || codeOf(wire) === code),
    ) as OperationOf<Type> | undefined; // Safe: filtered by type, and legacy items have the same members.
}

/** Checklist items queued by older builds count, too. */
function isOfType({ operationType }: OperationWire, wanted: OperationType): boolean {
  return operationType === wanted || (operationType === 'LEGACY_KVZ_CHECKLIST' && wanted === 'KVZ_CHECKLIST');
}

function codeOf({ payload }: OperationWire): string | undefined {
  return 'code' in payload ? payload.code : undefined;
}
