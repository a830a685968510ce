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

/** Finds the last operation on a record without going through the whole queue. Takes them in local order. */
export function indexLatestOperations(operations: readonly QueuedOperation[]): LatestFieldOperation {
  const operationsByObject = new Map<string, QueuedOperation[]>();
  for (const operation of operations) {
    const { objectId } = operation.wire;
    const ofObject = operationsByObject.get(objectId);
    if (ofObject) ofObject.push(operation);
    else operationsByObject.set(objectId, [operation]);
  }
  return <Type extends OperationType>(operationType: Type, objectId: string, code?: string) =>
    operationsByObject
      .get(objectId)
      ?.findLast(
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
