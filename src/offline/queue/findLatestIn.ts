import type { OperationType, OperationWire } from '../../core/contracts/operations.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findQueuedOperations } from './findQueuedOperations.ts';

export type LatestFieldOperation = <Type extends OperationType>(
  operationType: Type,
  objectId: string,
  /** Of a checklist item. */
  code?: string,
) => OperationOf<Type> | undefined;

type OperationOf<Type extends OperationType> = QueuedOperation & {
  readonly wire: Extract<OperationWire, { operationType: Type }>;
};

/** Finds the last operation on a record. Takes them in local order. */
export function findLatestIn(operations: readonly QueuedOperation[]): LatestFieldOperation {
  return <Type extends OperationType>(operationType: Type, objectId: string, code?: string) =>
    findQueuedOperations(operations, objectId).findLast(
      ({ wire }) => isOfType(wire, operationType) && (code === undefined || codeOf(wire) === code),
    ) as OperationOf<Type> | undefined; // The type is what was looked for.
}

/** A tick of an older build is one like any other. */
function isOfType({ operationType }: OperationWire, wanted: OperationType): boolean {
  return operationType === wanted || (operationType === 'LEGACY_KVZ_CHECKLIST' && wanted === 'KVZ_CHECKLIST');
}

function codeOf({ payload }: OperationWire): string | undefined {
  return 'code' in payload ? payload.code : undefined;
}
