import type { OperationType, OperationWire } from '../../core/contracts/operations.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';

export type LatestFieldOperation = <Type extends OperationType>(
  operationType: Type,
  objectId: string,
  /** Of a checklist item. */
  code?: string,
) => OperationOf<Type> | undefined;

type OperationOf<Type extends OperationType> = QueuedOperation & {
  readonly wire: Extract<OperationWire, { operationType: Type }>;
};

/** Finds the last operation on a record without going through the queue again. Takes them in local order. */
export function indexLatestOperations(operations: readonly QueuedOperation[]): LatestFieldOperation {
  const latest = new Map<string, QueuedOperation>();
  for (const operation of operations) {
    const { operationType, objectId, payload } = operation.wire;
    const type = operationType === 'LEGACY_KVZ_CHECKLIST' ? 'KVZ_CHECKLIST' : operationType;
    latest.set(keyOf(type, objectId), operation);
    if ('code' in payload) latest.set(keyOf(type, objectId, payload.code), operation);
  }
  return <Type extends OperationType>(operationType: Type, objectId: string, code?: string) =>
    // The type is part of the key.
    latest.get(keyOf(operationType, objectId, code)) as OperationOf<Type> | undefined;
}

function keyOf(operationType: string, objectId: string, code = ''): string {
  return `${operationType}|${objectId}|${code}`;
}
