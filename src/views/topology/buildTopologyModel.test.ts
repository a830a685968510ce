import { expect, test } from 'vitest';
import type { FieldPlan, PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { buildTopologyModel } from './buildTopologyModel.ts';
import { topologyNodeStatus } from './topologyNodeStatus.ts';

const [pop, muffe, kvz, otherKvz] = ['pop', 'muffe', 'kvz', 'kvz2'].map(testId);

/** A POP, a closure and two cabinets in a row. */
function network(
  popWork: { readonly assignments?: WorkAssignment[]; readonly data?: SnapshotData } = {},
  cables: PackageCable[] = [
    between('trunk', 'pop', 'muffe'),
    between('branch', 'muffe', 'kvz'),
    between('loop', 'kvz', 'kvz2'),
  ],
) {
  return testPackage(
    [
      [testObject('pop', { kind: 'Pop', assignments: popWork.assignments ?? [] }), popWork.data ?? {}],
      [
        testObject('muffe', { kind: 'Muffe', assignments: [testAssignment('spliceM')] }),
        { checklist: [{ code: 'CABLE', completed: false, version: 0 }] },
      ],
      [
        testObject('kvz'),
        {
          plannedCassettes: 8,
          installedCassettes: 2,
          checklist: [
            { item: { code: 'PIPES', translationKey: 'checklist.PIPES' }, completed: false, version: 0 },
            { item: { code: 'CASSETTES' }, completed: false, version: 0 },
            { item: { code: 'MUFF' }, completed: true, version: 0 },
          ],
        },
      ],
      [testObject('kvz2'), {}],
    ],
    { cables },
  );
}

function between(name: string, from: string, to: string): PackageCable {
  return testCable(name, {
    endpoints: [{ id: testId(from) }, { id: testId(to) }],
    ends: [
      { id: testId(`${name}A`), side: 'A', marker: '10.25', version: 0 },
      { id: testId(`${name}B`), side: 'B', marker: null, version: 0 },
    ],
  });
}

const tick = (sequence: number, completed: boolean, state: Partial<QueuedOperation> = {}) =>
  testOperation(
    sequence,
    {
      operationType: 'KVZ_CHECKLIST',
      objectType: 'Kvz',
      objectId: testId('kvz'),
      payload: { code: 'PIPES', completed },
    },
    state,
  );

test.each<[name: string, queue: QueuedOperation[], completed: boolean, pending: boolean]>([
  ['its state in the package if nothing is queued', [], false, false],
  ['a queued change', [tick(1, true)], true, true],
  ['the later of two queued changes', [tick(2, false), tick(1, true)], false, true],
  [
    'a change delivered after the package was issued',
    [
      tick(1, true, {
        syncStatus: 'SYNCED',
        serverResult: { applied: true, appliedAt: '2026-03-02T08:00:00Z' },
      }),
    ],
    true,
    false,
  ],
  [
    'its state in the package if the queued change was refused',
    [tick(1, true, { syncStatus: 'REJECTED' })],
    false,
    false,
  ],
])('a checklist item shows %s', (_, queue, completed, pending) => {
  const cabinet = buildTopologyModel(network(), queue).layout.nodeById.get(testId('kvz'));

  expect(cabinet?.checklist).toEqual([
    { code: 'PIPES', labelKey: 'checklist.PIPES', labelFallback: 'PIPES', completed, pending },
    { code: 'MUFF', labelKey: 'checklist.MUFF', labelFallback: 'MUFF', completed: true, pending: false },
  ]);
});

test('shows queued work on its object and cable, and reuses the rest of the drawing', () => {
  const stored = network({
    assignments: [testAssignment('spliceP', { evs: 1, cassette: 1, position: 'A' })],
  });
  const before = buildTopologyModel(stored);
  const queue = [
    testOperation(1, {
      operationType: 'KVZ_CASSETTES',
      objectType: 'Kvz',
      objectId: testId('kvz'),
      payload: { installed: 5 },
    }),
    testOperation(2, {
      operationType: 'POP_INSTALLATION',
      objectType: 'Pop',
      objectId: testId('pop'),
      payload: { completed: true },
    }),
    testOperation(3, {
      operationType: 'SPLICE_COMPLETE',
      objectType: 'SpliceAssignment',
      objectId: testId('spliceP'),
      payload: { completed: true },
    }),
    testOperation(4, {
      operationType: 'CABLE_MARKER',
      objectType: 'CableEnd',
      objectId: testId('branchB'),
      payload: { marker: 42.5 },
    }),
  ];

  const { layout, evsPanels } = buildTopologyModel(stored, queue);

  expect(layout.nodeById.get(testId('kvz'))).toMatchObject({ installedCassettes: 5, plannedCassettes: 8 });
  expect(layout.nodeById.get(testId('pop'))).toMatchObject({
    installationCompleted: true,
    spliceTotal: 1,
    spliceCompleted: 1,
    checklist: [{ completed: true, pending: true }],
  });
  expect(evsPanels[0]?.slots[0]).toMatchObject({ status: 'OCCUPIED', completed: true });
  expect(layout.edges.map(({ markers }) => markers.map(({ marker }) => marker))).toEqual([
    ['10.25', null],
    ['10.25', 42.5],
    ['10.25', null],
  ]);
  // The layout is reused, and nodes without queued work stay the same objects, so that their cards aren't rendered.
  expect(layout.parentMap).toBe(before.layout.parentMap);
  const untouched = [muffe, otherKvz].map((id = '') => layout.nodeById.get(id));
  expect(untouched.map((node) => node && before.layout.nodes.includes(node))).toEqual([true, true]);
});

test.each<[name: string, members: Partial<PackageCable>, type: string | undefined]>([
  [
    'draws a cable between its ends',
    { endpoints: [{ id: testId('kvz') }, { id: testId('muffe') }] },
    'MUFFE_TO_KVZ',
  ],
  [
    'draws a cable without ends between the POP and the cabinet that it names',
    { popId: pop, kvzId: kvz },
    'POP_TO_KVZ',
  ],
  [
    'draws a cable with an unknown end between the POP and the closure that it names',
    { endpoints: [null], popId: pop, muffeAId: muffe },
    'MUFFE_TO_POP',
  ],
  ['omits a cable that names only a cabinet', { kvzId: kvz }, undefined],
  [
    'omits a cable that leads back to the same cabinet',
    { endpoints: [{ id: testId('kvz') }, { id: testId('kvz') }] },
    undefined,
  ],
  [
    'omits a cable with an end outside the package',
    { endpoints: [{ id: testId('kvz') }, { id: testId('gone') }], popId: pop },
    undefined,
  ],
])('%s', (_, members, type) => {
  const { layout, counts } = buildTopologyModel(network({}, [testCable('cable', members)]));

  expect(layout.edges.map((edge) => edge.type)).toEqual(type ? [type] : []);
  expect(counts).toEqual({ pops: 1, muffen: 1, kvz: 2, cables: type ? 1 : 0 });
});

const onEvs = (name: string, cassette: number, position: 'A' | 'B', more: Partial<WorkAssignment> = {}) =>
  testAssignment(name, { evs: 2, cassette, position, fibers: 12, ...more });
const reserve = (number: number): FieldPlan['reserves'][number] => ({
  connectionId: testId('trunk'),
  number,
  referenceEvsNumber: 2,
});
const done = { completed: true, version: 1 };

test.each<[name: string, assignments: WorkAssignment[], reserves: number[], slots: string]>([
  ['no splices', [], [], 'FREE FREE FREE FREE FREE FREE'],
  [
    'two splices on one position',
    [onEvs('a', 2, 'B'), onEvs('b', 2, 'B')],
    [],
    'FREE FREE FREE CONFLICT FREE FREE',
  ],
  [
    'a splice of too many fibres',
    [onEvs('a', 1, 'A', { fibers: 24 })],
    [],
    'CONFLICT FREE FREE FREE FREE FREE',
  ],
  [
    'splices without a number of fibres',
    [onEvs('a', 1, 'A', { fibers: null }), onEvs('b', 1, 'B', { fibers: 0 })],
    [],
    'OCCUPIED OCCUPIED FREE FREE FREE FREE',
  ],
  ['a splice in a fourth cassette', [onEvs('a', 4, 'A')], [], 'FREE FREE FREE FREE FREE FREE'],
  [
    'more reserves than free positions',
    [onEvs('a', 1, 'A'), onEvs('b', 2, 'B')],
    [5, 6, 7, 8, 9],
    'OCCUPIED RESERVE:5 RESERVE:6 OCCUPIED RESERVE:7 RESERVE:8',
  ],
])('describes the positions of an EVS with %s', (_, assignments, reserves, expected) => {
  const data = {
    fieldPlan: { reserves: reserves.map(reserve), freePositions: [{ evs: 2, cassette: 1, side: 'A' }] },
  };
  const { evsPanels } = buildTopologyModel(network({ assignments, data }));

  expect(evsPanels.map(({ key }) => key)).toEqual([`${pop}:2`]);
  const slots = evsPanels[0]?.slots.map(({ status, reserves: [held] }) =>
    held ? `${status}:${held.tubeNumber}` : status,
  );
  expect(slots?.join(' ')).toBe(expected);
});

test('marks an EVS position as done once all its splices are, and names everything that its cable feeds', () => {
  const fromTrunk = { sourceCableId: testId('trunk'), progress: done };
  const stored = network({
    assignments: [onEvs('a', 1, 'A', fromTrunk), onEvs('b', 1, 'A'), onEvs('c', 3, 'B', fromTrunk)],
  });

  const panel = buildTopologyModel(stored).evsPanels[0];

  expect(panel).toMatchObject({ occupiedCount: 1, conflictCount: 1, freeCount: 4, reserveCount: 0 });
  expect(panel?.slots.map(({ completed }) => completed)).toEqual([false, false, false, false, false, true]);
  expect(panel?.slots[5]?.assignments[0]).toMatchObject({
    cableLabel: 'trunk',
    relatedNodeIds: [pop, muffe, kvz, otherKvz],
    relatedLabels: ['muffe', 'kvz', 'kvz2'],
  });
});

test('lists the EVS of a POP from the package and from the server', () => {
  const numbersOf = (...input: Parameters<typeof buildTopologyModel>) =>
    buildTopologyModel(...input).evsPanels.map(({ number }) => number);

  expect(numbersOf(network())).toEqual([1]);
  expect(
    numbersOf(network({ assignments: [onEvs('a', 1, 'A')] }), [], { [testId('pop')]: [10, 3, 2] }),
  ).toEqual([2, 3, 10]);
});

test.each([
  ['done', null, 'COMPLETED'],
  ['BLOCKED', 100, 'ISSUES'],
  ['ACTIVE', 100, 'IN_PROGRESS'],
  ['NOT_STARTED', 100, 'COMPLETED'],
  ['NOT_STARTED', 0.5, 'IN_PROGRESS'],
  ['NEEDS_REVIEW', null, 'NOT_STARTED'],
])('shows the server’s status %s with a progress of %s as %s', (word, percent, status) => {
  expect(topologyNodeStatus(word, percent)).toBe(status);
});
