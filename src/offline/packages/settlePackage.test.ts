import { expect, test } from 'vitest';
import type { StoredPackage } from '../offlineTypes.ts';
import { testAssignment, testCable, testId, testObject, testPackage } from '../testing/workFixtures.ts';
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

test('numbers may come as text, however deep they lie, an odd label stays, and an odd splice costs itself', () => {
  const spliced = { evs: '1', cassette: '2', position: 'a', fibers: '12' };
  const sent = {
    ...testPackage([]),
    progress: { percent: '50' },
    objects: [
      {
        ...testObject('k1', { label: 'KVz 1' }),
        latitude: '52.505',
        progress: { percent: '37.5' },
        assignments: [
          { ...testAssignment('s1'), ...spliced, progress: { completed: false, version: '2' } },
          { ...testAssignment('s2'), progress: undefined },
        ],
        addedByALaterService: 1,
      },
    ],
    snapshots: [
      { id: testId('k1'), data: { longitude: '13.4', fieldPlan: { reserves: [{ number: '7' }] } } },
    ],
    cables: [
      { ...testCable('c1'), rezizCount: '144', ends: [{ id: testId('e1'), side: 'A', version: '3' }] },
    ],
    cableDrums: [
      { id: testId('d1'), drumNumber: 7, rezizCount: '144', status: 'ACTIVE', remainingMeters: '5' },
    ],
  };
  const settled = settlePackage(sent as unknown as StoredPackage);
  expect(settled).toMatchObject({
    progress: { percent: 50 },
    objects: [
      {
        latitude: 52.505,
        progress: { percent: 37.5 },
        assignments: [
          { evs: 1, cassette: 2, position: 'A', fibers: 12, progress: { completed: false, version: 2 } },
        ],
        addedByALaterService: 1,
      },
    ],
    snapshots: [{ data: { longitude: 13.4, fieldPlan: { reserves: [{ number: 7 }] } } }],
    cables: [{ rezizCount: 144, ends: [{ version: 3 }] }],
    cableDrums: [{ drumNumber: 7, rezizCount: 144, remainingMeters: 5 }],
  });
});
