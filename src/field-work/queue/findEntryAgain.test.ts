import { expect, test } from 'vitest';
import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import { findCableWork } from '../../offline/queue/findCableWork.ts';
import {
  PROJECT_ID,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { findEntryAgain } from './findEntryAgain.ts';

const [near, far] = [testId('KVz 1'), testId('KVz 2')];

function lay(name: string, members: Partial<PackageCable> = {}) {
  const ends = ['A', 'B'].map((side) => ({ id: testId(name + side), side, version: 0 }));
  return testCable(name, { kvzId: near, endpoints: [{ id: near }, { id: far }], ends, ...members });
}

const packageWith = (...cables: PackageCable[]) =>
  testPackage(
    ['KVz 1', 'KVz 2'].map((name) => [testObject(name), {}]),
    { cables },
  );

const { wire } = testOperation(1, {
  operationType: 'CABLE_MARKER',
  objectType: 'CableEnd',
  objectId: testId('oldB'),
  payload: { marker: 100 },
});
const cable = findCableWork(wire, packageWith(lay('old'), lay('twin')));
const project = `/projects/${PROJECT_ID}`;
const atCable = (name: string) => `${project}/cables/${testId(name)}?object=${far}`;
const elsewhere = { endpoints: [{ id: far }, { id: testId('M1') }] };

test.each([
  ['at the cable itself', [lay('old'), lay('twin')], atCable('old')],
  ['at the cable in its place', [lay('twin'), lay('new')], atCable('new')],
  ['at the cabinet, when several may be meant', [lay('new'), lay('newer')], `${project}/kvz/${far}/cables`],
  ['nowhere, beside an older cable', [lay('twin')], undefined],
  ['nowhere, when the new one leads elsewhere', [lay('new', elsewhere)], undefined],
])('a refused measurement is entered again %s', (_, cables, to) => {
  const refused = { wire, localSequence: 1, effects: [], retryCount: 0, nextRetryAt: 0, cable } as const;
  const operation = { ...refused, syncStatus: 'REJECTED', lastError: 'NOT_FOUND' } as const;
  const stored = packageWith(...cables);
  expect(findEntryAgain(operation, [stored])?.to).toBe(to);
  expect(findEntryAgain({ ...operation, syncStatus: 'PENDING' }, [stored])).toBeUndefined();
  expect(findEntryAgain(operation, [{ ...stored, revoked: true }])).toBeUndefined();
});

test('an entry of an older build leads to its cable while that is there', () => {
  const older = testOperation(1, wire, { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' });
  expect(findEntryAgain(older, [packageWith(lay('old'))])?.to).toBe(atCable('old'));
  expect(findEntryAgain(older, [packageWith(lay('new'))])).toBeUndefined();
});
