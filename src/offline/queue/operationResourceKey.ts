import type { OperationWire } from '../../core/contracts/operations.ts';

/** The server's record that an operation writes: operations with the same key build on each other. */
export function operationResourceKey({
  objectId,
  operationType,
  payload,
}: Pick<OperationWire, 'objectId' | 'operationType'> & { readonly payload: object }): string {
  const isOfSplice = operationType === 'SPLICE_START' || operationType === 'SPLICE_COMPLETE';
  if (isOfSplice) return `${objectId}|SPLICE_PROGRESS`;
  const type = operationType === 'LEGACY_KVZ_CHECKLIST' ? 'KVZ_CHECKLIST' : operationType;
  // Each item of a checklist is a record of its own, whatever the list.
  return 'code' in payload ? `${objectId}|${type}|${payload.code}` : `${objectId}|${type}`;
}
