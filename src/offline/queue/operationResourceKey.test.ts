import { expect, test } from 'vitest';
import type { OperationType } from '../../core/contracts/operations.ts';
import { operationResourceKey } from './operationResourceKey.ts';

const keyOf = (operationType: string, payload: object) =>
  operationResourceKey({ objectId: 'x', operationType: operationType as OperationType, payload });

test('each checklist item is a separate record, even in checklists unknown to this build', () => {
  const kinds = ['KVZ_CHECKLIST', 'MUFFE_CHECKLIST', 'SCHACHT_CHECKLIST'];
  const keys = kinds.flatMap((kind) =>
    ['PIPES', 'LID'].map((code) => keyOf(kind, { code, completed: true })),
  );
  expect(new Set(keys).size).toBe(6);
});

test('different operation types that write the same record share its key', () => {
  expect(keyOf('LEGACY_KVZ_CHECKLIST', { code: 'LID' })).toBe(keyOf('KVZ_CHECKLIST', { code: 'LID' }));
  expect(keyOf('SPLICE_COMPLETE', { completed: true })).toBe(keyOf('SPLICE_START', {}));
});
