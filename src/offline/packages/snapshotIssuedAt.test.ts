import { expect, test } from 'vitest';
import {
  ISSUED_AT,
  testAssignment,
  testCable,
  testId,
  testObject,
  testPackage,
} from '../testing/workFixtures.ts';
import { snapshotIssuedAt } from './snapshotIssuedAt.ts';

const OBJECT_AT = '2026-03-02T08:00:00.000Z';
const CABLE_AT = '2026-03-03T08:00:00.000Z';

const { snapshots, ...rest } = testPackage(
  [
    [
      testObject('muffe', { assignments: [testAssignment('splice')] }),
      { works: [{ id: testId('dir'), prepared: false, version: 0 }] },
    ],
    [testObject('plain'), {}],
  ],
  {
    cables: [
      testCable('cable', { issuedAt: CABLE_AT, ends: [{ id: testId('end'), side: 'A', version: 0 }] }),
    ],
  },
);
const merged = {
  ...rest,
  snapshots: snapshots.map((snapshot, index) =>
    index === 0 ? { ...snapshot, issuedAt: OBJECT_AT } : snapshot,
  ),
};

test.each([
  ['muffe', OBJECT_AT],
  ['dir', OBJECT_AT],
  ['splice', OBJECT_AT],
  ['plain', ISSUED_AT],
  ['cable', CABLE_AT],
  ['end', CABLE_AT],
  ['unknown', ISSUED_AT],
])('the data of %s was issued at %s', (name, issuedAt) => {
  expect(snapshotIssuedAt(merged, { objectId: testId(name) })).toBe(issuedAt);
});
