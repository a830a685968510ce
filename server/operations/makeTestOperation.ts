import { randomUUID } from 'node:crypto';
import type { OperationWire } from '../../src/core/contracts/operations.ts';

export type TestOperationParts = [
  operationType: OperationWire['operationType'],
  objectType: OperationWire['objectType'],
  objectId: string,
  payload: object,
  baseVersion?: number,
];

/** For tests: creates an operation like those that devices send. The payload may be invalid. */
export function makeTestOperation(
  place: { readonly userId: string; readonly projectId: string },
  ...[operationType, objectType, objectId, payload, baseVersion = 0]: TestOperationParts
) {
  return {
    schemaVersion: 1,
    operationId: randomUUID(),
    ...place,
    objectId,
    objectType,
    baseVersion,
    createdAt: new Date().toISOString(),
    dependsOn: [],
    operationType,
    payload,
  };
}
