import type { OperationWire } from '../../core/contracts/operations.ts';

/** Identifies the server record that an operation writes. Operations with the same key build on each other. */
export function operationResourceKey({
  objectId,
  operationType,
  payload,
}: Pick<OperationWire, 'objectId' | 'operationType'> & { readonly payload: object }): string {
  const isOfSplice = operationType === 'SPLICE_START' || operationType === 'SPLICE_COMPLETE';
  if (isOfSplice) return `${objectId}|SPLICE_PROGRESS`;
  const type = operationType === 'LEGACY_KVZ_CHECKLIST' ? 'KVZ_CHECKLIST' : operationType;
  // Each checklist item is a separate record, in every type of checklist.
  return 'code' in payload ? `${objectId}|${type}|${payload.code}` : `${objectId}|${type}`;
}
