import { expect, test } from 'vitest';
import type { StoredPackage } from '../offlineTypes.ts';
import { testCable, testId, testObject, testPackage } from '../testing/workFixtures.ts';
import { settlePackage } from './settlePackage.ts';

test('null says the same as nothing, but where it has a meaning of its own', () => {
  const cabinet = { ...testObject('k1'), assignments: null, components: null, planNeedsReview: null };
  const withoutPlan = { fieldPlan: null, address: null, checklist: null, works: null, labelVersion: null };
  const withPlan = { fieldPlan: { reserves: null, freePositions: null } };
  const cable = { ...testCable('c1'), ends: null, endpoints: null, tubes: null, cableDrumId: null };
  const sent = {
    ...testPackage([]),
    objects: [cabinet],
    snapshots: [
      { id: testId('k1'), data: withoutPlan },
      { id: testId('m1'), data: withPlan },
      { id: testId('m2'), data: null },
    ],
    cables: [cable],
    comments: null,
    cableDrums: null,
    progress: null,
  };
  expect(settlePackage(sent as unknown as StoredPackage)).toEqual({
    ...testPackage([]),
    objects: [testObject('k1')],
    snapshots: [
      { id: testId('k1'), data: { fieldPlan: null, address: null } },
      { id: testId('m1'), data: { fieldPlan: { reserves: [] } } },
    ],
    cables: [testCable('c1', { cableDrumId: null })],
    comments: [],
    progress: { percent: null },
  });
});
