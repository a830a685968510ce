import { expect, test } from 'vitest';
import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { findCableWork } from '../../offline/queue/findCableWork.ts';
import { findSplice } from '../../offline/queue/findSplice.ts';
import {
  PROJECT_ID,
  testAssignment,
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
const atCable = (name: string) => `${project}/cables/${testId(name)}?object=${far}&fieldWork=1`;
const elsewhere = { endpoints: [{ id: far }, { id: testId('M1') }] };

test.each([
  ['the cable itself', [lay('old'), lay('twin')], atCable('old')],
  ['the cable that replaced it', [lay('twin'), lay('new')], atCable('new')],
  [
    'the cabinet’s cables, if several may have replaced it',
    [lay('new'), lay('newer')],
    `${project}/kvz/${far}/cables?fieldWork=1`,
  ],
  ['nowhere, if only an older cable is left', [lay('twin')], undefined],
  ['nowhere, if the new cable leads elsewhere', [lay('new', elsewhere)], undefined],
])('links a refused marker to where it can be entered again: %s', (_, cables, to) => {
  const refused = { wire, localSequence: 1, effects: [], retryCount: 0, nextRetryAt: 0, cable } as const;
  const operation = { ...refused, syncStatus: 'REJECTED', lastError: 'NOT_FOUND' } as const;
  const stored = packageWith(...cables);
  expect(findEntryAgain(operation, [stored])?.to).toBe(to);
  expect(findEntryAgain({ ...operation, syncStatus: 'PENDING' }, [stored])).toBeUndefined();
  expect(findEntryAgain(operation, [{ ...stored, revoked: true }])).toBeUndefined();
});

test('says to which cabinet the office has moved the end of a cable whose marker was refused', () => {
  const endpoints = [{ id: near }, { id: testId('KVz 3'), label: 'KVz 3' }];
  const refused = testOperation(1, wire, { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE', cable });
  expect(findEntryAgain(refused, [packageWith(lay('old', { endpoints }))])).toEqual({
    name: 'old · KVz 3',
    to: `${project}/cables/${testId('old')}?object=${testId('KVz 3')}&fieldWork=1`,
  });
});

test('links a refused marker of an older build to its cable while the package contains the cable', () => {
  const older = testOperation(1, wire, { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' });
  expect(findEntryAgain(older, [packageWith(lay('old'))])?.to).toBe(atCable('old'));
  expect(findEntryAgain(older, [packageWith(lay('new'))])).toBeUndefined();
});

const closures = ['M1', 'M2'].map((name) => testObject(name, { kind: 'Muffe' }));
const hang = (name: string) =>
  testCable(name, { muffeAId: testId('M1'), muffeBId: testId('M2'), endpoints: [] });

/** Two closures, each with directions for the named cables. */
function closuresWith([here, there]: readonly (readonly string[])[], laid: readonly string[]) {
  const listOf = (names: readonly string[] = [], at: string) => ({
    works: names.map((name) => ({
      id: testId(name + at),
      connectionId: testId(name),
      prepared: false,
      version: 0,
    })),
  });
  return testPackage(
    closures.map((object, position) => [object, position === 0 ? listOf(here, '1') : listOf(there, '2')]),
    { cables: laid.map(hang) },
  );
}

const before = closuresWith([['old'], ['old']], ['old']);
const atClosure = `${project}/muffen/${testId('M1')}/works?fieldWork=1`;

test.each([
  ['the closure still lists the direction', closuresWith([['old'], ['old']], ['old']), atClosure],
  ['the package lacks the cable', closuresWith([['old'], []], []), atClosure],
  [
    'the closure lists the cable that replaced the old one',
    closuresWith([['new'], ['new']], ['new']),
    atClosure,
  ],
  [
    'the closure lists several possible replacements',
    closuresWith([['new', 'newer'], []], ['new', 'newer']),
    atClosure,
  ],
  ['no link without a replacement', closuresWith([[], []], []), undefined],
  [
    'no link if only the other closure lists the replacement',
    closuresWith([[], ['new']], ['new']),
    undefined,
  ],
  [
    'no link if the closure lists none of the new cables',
    closuresWith([[], []], ['new', 'newer']),
    undefined,
  ],
  ['no link without the closure', { ...before, objects: [] }, undefined],
  ['no link without the closure’s directions', { ...before, snapshots: [] }, undefined],
])('links a refused direction to the closure where it can be checked again: %s', (_, stored, to) => {
  const direction = {
    operationType: 'MUFFE_DIRECTION',
    objectType: 'MuffeCableWork',
    objectId: testId('old1'),
    payload: { prepared: true },
  } as const;
  const ticked = testOperation(1, direction);
  const refused = { syncStatus: 'REJECTED', lastError: 'NOT_FOUND' } as const;
  const operation = { ...ticked, ...refused, cable: findCableWork(ticked.wire, before) };
  expect(findEntryAgain(operation, [stored])?.to).toBe(to);
});

const kvz = { objectType: 'Kvz', objectId: near } as const;
const muffe = { objectType: 'Muffe', objectId: testId('M1') } as const;
const pop = { objectType: 'Pop', objectId: testId('P1') } as const;

type Refused = [
  entered: Parameters<typeof testOperation>[1],
  section: string | undefined,
  plannedCassettes?: number,
  cables?: PackageCable[],
];

test.each<Refused>([
  [{ ...kvz, operationType: 'KVZ_CHECKLIST', payload: { code: 'PIPES', completed: true } }, 'checklist'],
  [{ ...kvz, operationType: 'KVZ_LABEL', payload: { installed: true } }, 'checklist'],
  [{ ...kvz, operationType: 'KVZ_LABEL', payload: { installed: true } }, 'cables', 8, [lay('new')]],
  [{ ...kvz, operationType: 'KVZ_CASSETTES', payload: { installed: 10 } }, 'cassettes'],
  [{ ...kvz, operationType: 'KVZ_CASSETTES', payload: { installed: 10 } }, undefined, 0],
  [{ ...kvz, operationType: 'KVZ_LENGTH', payload: { length: 10 } }, undefined],
  [{ ...muffe, operationType: 'MUFFE_CHECKLIST', payload: { code: 'CABLE', completed: true } }, 'checklist'],
  [{ ...muffe, operationType: 'MUFFE_CASSETTES', payload: { installedCassettes: 6 } }, 'checklist'],
  [{ ...pop, operationType: 'POP_INSTALLATION', payload: { completed: true } }, 'installation'],
])(
  'after a refusal, %j can be entered again in the section %s',
  (entered, section, plannedCassettes = 8, cables = []) => {
    const kinds = { 'KVz 1': 'Kvz', M1: 'Muffe', P1: 'Pop' } as const;
    const objects = Object.entries(kinds).map(([name, kind]) => testObject(name, { kind }));
    const stored = testPackage(
      objects.map((object) => [object, { plannedCassettes }]),
      { cables },
    );
    const kind = objects.find(({ id }) => id === entered.objectId)?.kind ?? 'Kvz';
    const page = `${objectPath(PROJECT_ID, kind, entered.objectId)}/${section}?fieldWork=1`;
    const operation = testOperation(1, entered);
    for (const syncStatus of ['REJECTED', 'CONFLICT'] as const) {
      expect(findEntryAgain({ ...operation, syncStatus }, [stored])?.to).toBe(section && page);
    }
    expect(findEntryAgain(operation, [stored])).toBeUndefined();
    const withoutObject = { ...stored, snapshots: [] };
    expect(findEntryAgain({ ...operation, syncStatus: 'REJECTED' }, [withoutObject])).toBeUndefined();
  },
);

const inPlan = (id: string, sourceTube: number) =>
  testAssignment(id, { sourceTube, offline: { objectId: testId('M1') } });

test.each([
  ['its own plan', [inPlan('new', 1), inPlan('old', 1)], 'old'],
  ['the new plan', [inPlan('other', 2), inPlan('new', 1)], 'new'],
  ['nowhere, if the plan no longer contains the two tubes', [inPlan('other', 2)], undefined],
])('links a refused splice to where it can be marked again: %s', (_, assignments, again) => {
  const planned = (present: WorkAssignment[]) =>
    testPackage([[testObject('M1', { kind: 'Muffe', assignments: present }), {}]]);
  const begun = testOperation(1, {
    operationType: 'SPLICE_START',
    objectType: 'SpliceAssignment',
    objectId: testId('old'),
    payload: {},
  });
  const splice = findSplice(begun.wire, planned([inPlan('old', 1)]));
  const refused = { ...begun, splice, syncStatus: 'CONFLICT', lastError: 'OFFLINE_PLAN_CHANGED' } as const;
  const to = again && `${project}/splices/${testId(again)}?fieldWork=1`;
  expect(findEntryAgain(refused, [planned(assignments)])?.to).toBe(to);
});
