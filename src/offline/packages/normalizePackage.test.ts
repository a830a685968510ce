import { expect, test } from 'vitest';
import type { StoredPackage } from '../offlineTypes.ts';
import { testAssignment, testCable, testId, testObject, testPackage } from '../testing/workFixtures.ts';
import { normalizePackage } from './normalizePackage.ts';

test('null counts as absent, except where it has its own meaning', () => {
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
  expect(normalizePackage(sent as unknown as StoredPackage)).toEqual({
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

test('converts numbers sent as text, keeps unknown members, and removes a splice without progress', () => {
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
      { id: testId('m1'), data: { houseDropDocumentation: [{ fibers: 0, sourceTube: '0' }] } },
    ],
    cables: [
      { ...testCable('c1'), rezizCount: '144', ends: [{ id: testId('e1'), side: 'A', version: '3' }] },
    ],
    cableDrums: [
      { id: testId('d1'), drumNumber: 7, rezizCount: '144', status: 'ACTIVE', remainingMeters: '5' },
    ],
  };
  const settled = normalizePackage(sent as unknown as StoredPackage);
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
    snapshots: [
      { data: { longitude: 13.4, fieldPlan: { reserves: [{ number: 7 }] } } },
      { data: { houseDropDocumentation: [{ fibers: 0, sourceTube: 0 }] } },
    ],
    cables: [{ rezizCount: 144, ends: [{ version: 3 }] }],
    cableDrums: [{ drumNumber: '7', rezizCount: 144, remainingMeters: 5 }],
  });
});

test('drops only the malformed values of a package, however many there are', () => {
  const person = { id: testId('crew'), name: 'Jonas Beck' };
  const [splice, drawn] = [testAssignment('s1'), { ...testAssignment('s2'), position: 'a', evs: '3' }];
  const comment = { id: testId('n1'), objectId: testId('m1'), createdAt: '2026-03-01', text: 'Deckel' };
  const change = { id: testId('a1'), action: 'MOVED', createdAt: '2026-03-01' };
  const sent = {
    ...testPackage([]),
    project: { id: testId('site'), name: { de: 'Nord' } },
    objects: [
      {
        ...testObject('m1', { label: 'M1' }),
        ...{ address: ['Ring', 1], components: 'none' },
        assignments: [
          { ...splice, progress: { completed: true, version: '2', updatedBy: { name: null } } },
          { ...drawn, plan: { status: 'ON_HOLD' }, offline: { objectId: 'M1', dependencyKvzIds: ['K1'] } },
          ...[null, 'splice', { ...splice, id: null }, { ...splice, progress: null }],
        ],
      },
    ],
    snapshots: [
      { id: testId('m1'), data: { status: 7, checklist: 'none', works: [null, { prepared: true }] } },
    ],
    cables: [{ ...testCable('c1'), ends: { A: 1 }, endpoints: ['PoP', { id: testId('m1'), label: null }] }],
    comments: [{ ...comment, author: null }],
    activity: [null, { ...change, actor: null }, { ...change, id: 17, actor: person }],
    cableDrums: 'none',
  };
  const settled = normalizePackage(sent as unknown as StoredPackage);
  expect(settled).toMatchObject({
    objects: [
      {
        label: 'M1',
        assignments: [
          { progress: { completed: true, version: 2, updatedBy: { name: '—' } } },
          { position: 'A', evs: 3, plan: { status: 'ON_HOLD' }, offline: { objectId: 'M1' } },
        ],
      },
    ],
    snapshots: [{ data: { status: '7', works: [{ prepared: true }] } }],
    cables: [{ ends: [], endpoints: [null, { id: testId('m1') }] }],
    comments: [{ text: 'Deckel', author: { name: '—' } }],
    activity: [{ actor: { name: '—' } }, { id: '17', actor: person }],
  });
  const { project, objects, snapshots, cableDrums } = settled;
  const odd = [
    project.name,
    objects[0]?.address,
    objects[0]?.components,
    snapshots[0]?.data.checklist,
    cableDrums,
  ];
  expect(odd.map((value) => value ?? undefined)).toEqual(odd.map(() => undefined));
});
