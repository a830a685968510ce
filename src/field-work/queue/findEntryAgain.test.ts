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

const closures = ['M1', 'M2'].map((name) => testObject(name, { kind: 'Muffe' }));
const hang = (name: string) =>
  testCable(name, { muffeAId: testId('M1'), muffeBId: testId('M2'), endpoints: [] });

/** Two closures, each with the directions to the named cables. */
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
const atClosure = `${project}/muffen/${testId('M1')}/works`;

test.each([
  ['where it still stands', closuresWith([['old'], ['old']], ['old']), atClosure],
  ['though its cable is missing from the copy', closuresWith([['old'], []], []), atClosure],
  ['beside the cable in its place', closuresWith([['new'], ['new']], ['new']), atClosure],
  ['beside several that may be meant', closuresWith([['new', 'newer'], []], ['new', 'newer']), atClosure],
  ['nowhere, when nothing came in its place', closuresWith([[], []], []), undefined],
  ['nowhere, when only the other closure lists what did', closuresWith([[], ['new']], ['new']), undefined],
  ['nowhere, when its list has none of several', closuresWith([[], []], ['new', 'newer']), undefined],
  ['nowhere without the closure', { ...before, objects: [] }, undefined],
  ['nowhere without its list', { ...before, snapshots: [] }, undefined],
])('a refused direction is ticked again %s', (_, stored, to) => {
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

test.each([
  ['KVZ_CASSETTES', { installed: 10 }, { plannedCassettes: 8 }, `${project}/kvz/${near}/cassettes`],
  ['KVZ_CASSETTES', { installed: 10 }, { plannedCassettes: 0 }, undefined],
  ['MUFFE_CASSETTES', { installedCassettes: 6 }, {}, `${project}/muffen/${near}/checklist`],
] as const)('a refused %s %j is entered again at its object with %j', (operationType, payload, data, to) => {
  const kind = operationType === 'KVZ_CASSETTES' ? 'Kvz' : 'Muffe';
  const stored = testPackage([[testObject('KVz 1', { kind }), data]]);
  const counted = testOperation(1, { operationType, objectType: kind, objectId: near, payload });
  for (const syncStatus of ['REJECTED', 'CONFLICT'] as const) {
    expect(findEntryAgain({ ...counted, syncStatus }, [stored])?.to).toBe(to);
  }
  expect(findEntryAgain(counted, [stored])).toBeUndefined();
  expect(
    findEntryAgain({ ...counted, syncStatus: 'REJECTED' }, [{ ...stored, snapshots: [] }]),
  ).toBeUndefined();
});
