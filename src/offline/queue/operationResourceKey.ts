import type { OperationWire } from '../../core/contracts/operations.ts';

/** The server's record that an operation writes: operations with the same key build on each other. */
export function operationResourceKey({
  objectId,
  operationType,
  payload,
}: Pick<OperationWire, 'objectId' | 'operationType'> & { readonly payload: object }): string {
  switch (operationType) {
    case 'KVZ_CHECKLIST':
    case 'MUFFE_CHECKLIST':
      return `${objectId}|${operationType}|${'code' in payload ? payload.code : ''}`;
    case 'LEGACY_KVZ_CHECKLIST':
      return `${objectId}|KVZ_CHECKLIST|${'code' in payload ? payload.code : ''}`;
    case 'SPLICE_START':
    case 'SPLICE_COMPLETE':
      return `${objectId}|SPLICE_PROGRESS`;
    default:
      return `${objectId}|${operationType}`;
  }
}
