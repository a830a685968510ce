import { expect, test } from 'vitest';
import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../testing/workFixtures.ts';
import { isArchivedCancelled } from './classifyOperation.ts';
import { findCableWork } from './findCableWork.ts';
import { findSplice } from './findSplice.ts';
import { judgeRefused } from './judgeRefused.ts';
import { listChanged } from './listChanged.ts';

const refused = { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' } as const;
const accepted = { syncStatus: 'SYNCED' } as const;
const replaced = { syncStatus: 'REJECTED', lastError: 'OFFLINE_REPLACED' } as const;

/** What becomes of the operations, in their order; empty for those that stay as they are. */
function judge(queue: readonly QueuedOperation[], stored: StoredPackage) {
  const verdicts = new Map(judgeRefused(queue, stored).map((verdict) => [verdict.operation, verdict]));
  return queue.map((operation) => {
    const { patch, sendable } = verdicts.get(operation) ?? {};
    return sendable ? 'sent anew' : (patch?.lastError ?? '').replace('OFFLINE_', '').toLowerCase();
  });
}

function tick(sequence: number, completed: boolean, state: Partial<QueuedOperation>, after: number[] = []) {
  const wire = {
    operationType: 'KVZ_CHECKLIST',
    objectType: 'Kvz',
    objectId: testId('KVz 1'),
    payload: { code: 'PIPES', completed },
    baseVersion: sequence,
    dependsOn: after.map((number) => testId(`op${number}`)),
  } as const;
  return testOperation(sequence, wire, state);
}

function kvzWith(completed: boolean, version: number) {
  const data: SnapshotData = { checklist: [{ item: { code: 'PIPES' }, completed, version }] };
  return testPackage([[testObject('KVz 1'), data]]);
}

test.each<[name: string, queue: QueuedOperation[], stored: StoredPackage, expected: string[]]>([
  ['ticked by somebody else', [tick(3, true, refused)], kvzWith(true, 5), ['held']],
  ['still open', [tick(3, true, refused)], kvzWith(false, 5), ['']],
  ['as it was before the entry', [tick(3, true, refused)], kvzWith(true, 3), ['']],
  ['data yet to come', [tick(3, true, { ...refused, awaitsRenewal: true })], kvzWith(true, 5), ['']],
  ['not refused', [tick(3, true, {})], kvzWith(true, 5), ['']],
  [
    'discarded',
    [tick(3, true, { syncStatus: 'REJECTED', lastError: 'OFFLINE_CANCELLED' })],
    kvzWith(true, 5),
    [''],
  ],
  [
    'the last word of a chain counts',
    [tick(3, false, refused), tick(4, true, {}, [3])],
    kvzWith(true, 5),
    ['replaced', 'held'],
  ],
  [
    'a later word that still waits keeps its own',
    [tick(3, true, refused), tick(4, false, {}, [3])],
    kvzWith(true, 5),
    ['held', 'sent anew'],
  ],
  [
    'entered anew and changed by a colleague since',
    [tick(3, true, refused), tick(6, true, accepted)],
    kvzWith(false, 9),
    ['replaced', ''],
  ],
  [
    'an earlier entry says nothing',
    [tick(3, true, accepted), tick(4, true, refused)],
    kvzWith(false, 9),
    ['', ''],
  ],
])('a refused tick: %s', (_, queue, stored, expected) => {
  expect(judge(queue, stored)).toEqual(expected);
});

function splicesWith(...assignments: WorkAssignment[]) {
  return testPackage([[testObject('M1', { kind: 'Muffe', assignments }), {}]]);
}

test('a splice of a replaced plan is settled by the same pair in the new plan, once that is done', () => {
  const pair = { sourceCable: 'HK 1', sourceTube: 3, targetCable: 'VK 2', targetTube: 5 };
  const wire = {
    operationType: 'SPLICE_COMPLETE',
    objectType: 'SpliceAssignment',
    objectId: testId('old'),
    payload: { completed: true },
  } as const;
  const made = testOperation(1, wire);
  const splice = findSplice(made.wire, splicesWith(testAssignment('old', pair)));
  const queue = [{ ...made, ...refused, lastError: 'OFFLINE_PLAN_CHANGED', splice }] as QueuedOperation[];
  const done = { progress: { completed: true, version: 1 } };
  const judgeBy = (...assignments: WorkAssignment[]) => judge(queue, splicesWith(...assignments))[0];
  expect(judgeBy(testAssignment('new', { ...pair, ...done }))).toBe('held');
  expect(judgeBy(testAssignment('new', pair))).toBe('');
  expect(judgeBy(testAssignment('new', { ...pair, sourceTube: 4, ...done }))).toBe('');
});

const [near, far] = [testId('KVz 1'), testId('KVz 2')];

function lay(name: string, marker: number | null = null): PackageCable {
  const ends = ['A', 'B'].map((side) => ({
    id: testId(name + side),
    side,
    marker: side === 'A' ? marker : null,
    physicalLabelInstalled: true,
    version: 1,
  }));
  return testCable(name, { kvzId: near, endpoints: [{ id: near }, { id: far }], ends });
}

function measure(sequence: number, endName: string, payload: object, state: Partial<QueuedOperation>) {
  const objectId = testId(endName);
  return testOperation(
    sequence,
    { operationType: 'CABLE_MARKER', objectType: 'CableEnd', objectId, payload },
    state,
  );
}

test('a measurement of a replaced cable is settled by what was measured at the cable in its place', () => {
  const packageWith = (...cables: PackageCable[]) =>
    testPackage(
      ['KVz 1', 'KVz 2'].map((name) => [testObject(name), {}]),
      { cables },
    );
  const reading = { marker: 100, physicalLabelInstalled: true };
  const { wire } = measure(1, 'oldA', reading, {});
  const cable = findCableWork(wire, packageWith(lay('old')));
  const gone = { syncStatus: 'REJECTED', lastError: 'NOT_FOUND', ...(cable && { cable }) } as const;
  const old = measure(1, 'oldA', reading, gone);
  expect(judge([old], packageWith(lay('new', 100)))).toEqual(['held']);
  expect(judge([old], packageWith(lay('new', 101)))).toEqual(['']);
  expect(judge([old], packageWith(lay('new', 100), lay('newer', 100)))).toEqual(['']);

  const anew = measure(2, 'newA', { ...reading, marker: 101 }, accepted);
  expect(judge([old, anew], packageWith(lay('new', 101)))).toEqual(['replaced', '']);
  // The new entry says nothing of the drum.
  const withDrum = measure(1, 'oldA', { ...reading, cableDrumId: testId('drum') }, gone);
  expect(judge([withDrum, anew], packageWith(lay('new', 101)))).toEqual(['', '']);
  const atOtherEnd = measure(2, 'newB', { ...reading, marker: 101 }, accepted);
  expect(judge([old, atOtherEnd], packageWith(lay('new')))).toEqual(['', '']);
});

const free = { marker: null, physicalLabelInstalled: false, cableDrumId: null };
const entered = { marker: 100, physicalLabelInstalled: true, cableDrumId: testId('T1') };

/** An entry at a cable's end, as it was shown with `seen`. */
function enter(
  sequence: number,
  payload: object,
  seen: object | undefined,
  state: Partial<QueuedOperation>,
  after: number[] = [],
) {
  const operation = measure(sequence, 'cableA', payload, { ...state, ...(seen && { seen: { ...seen } }) });
  const dependsOn = after.map((number) => testId(`op${number}`));
  return { ...operation, wire: { ...operation.wire, dependsOn } };
}

const [drum, otherDrum] = [testId('T1'), testId('T2')];

/** For each entry what is sent anew, and what somebody has to decide about. */
test.each<
  [name: string, queue: QueuedOperation[], stored: object, outcome: { sent?: object; disputed?: object }[]]
>([
  [
    'a colleague ticked the label only',
    [enter(1, entered, free, refused)],
    { physicalLabelInstalled: true },
    [{ sent: { marker: 100, cableDrumId: drum } }],
  ],
  [
    'a colleague read something else',
    [enter(1, entered, free, refused)],
    { marker: 90 },
    [{ sent: { physicalLabelInstalled: true, cableDrumId: drum }, disputed: { marker: 100 } }],
  ],
  [
    'an older build didn’t keep what was shown',
    [enter(1, entered, undefined, refused)],
    { marker: 90 },
    [{ sent: { physicalLabelInstalled: true, cableDrumId: drum }, disputed: { marker: 100 } }],
  ],
  [
    'corrected since, and a colleague ticked the label only',
    [
      enter(1, entered, free, refused),
      enter(2, { marker: 101, physicalLabelInstalled: true }, entered, {}, [1]),
    ],
    { physicalLabelInstalled: true },
    [{ sent: { cableDrumId: drum } }, { sent: { marker: 101 } }],
  ],
  [
    'corrected twice since, and a colleague read something else',
    [
      enter(1, { marker: 100 }, free, refused),
      enter(2, { marker: 101 }, { marker: 100 }, {}, [1]),
      enter(3, { marker: 102 }, { marker: 101 }, {}, [2]),
    ],
    { marker: 90 },
    [{}, {}, { disputed: { marker: 102 } }],
  ],
  [
    'the wrong drum, then the right one, and the office corrects the reading',
    [
      enter(1, { marker: 100, cableDrumId: otherDrum }, free, refused),
      enter(2, { marker: 100, cableDrumId: drum }, { marker: 100, cableDrumId: otherDrum }, {}, [1]),
    ],
    { marker: 90 },
    [{ disputed: { marker: 100 } }, { sent: { cableDrumId: drum } }],
  ],
  [
    'another crew chose another drum, and the reading came later',
    [
      enter(1, { marker: null, cableDrumId: drum }, free, refused),
      enter(2, { marker: 260 }, { marker: null }, {}, [1]),
    ],
    { cableDrumId: otherDrum, version: 0 },
    [{ disputed: { cableDrumId: drum } }, { sent: { marker: 260 } }],
  ],
  [
    'another entry of the same end is on its way',
    [enter(1, entered, free, refused), enter(2, { marker: 101 }, free, {})],
    { physicalLabelInstalled: true },
    [{ disputed: entered }, { disputed: { marker: 101 } }],
  ],
  ['nothing is newer there', [enter(1, entered, free, refused)], { version: 0 }, [{ disputed: entered }]],
  [
    'corrected after another correction that has ended',
    [enter(1, { marker: 90 }, free, replaced), enter(2, { marker: 100 }, { marker: 90 }, {}, [1])],
    {},
    [{}, { sent: { marker: 100 } }],
  ],
  [
    'corrected after an earlier correction than the last',
    [
      enter(1, { marker: 90 }, free, replaced),
      enter(2, { marker: 95 }, { marker: 90 }, replaced, [1]),
      enter(3, { marker: 100 }, { marker: 90 }, {}, [1]),
    ],
    {},
    [{}, {}, { sent: { marker: 100 } }],
  ],
  [
    'corrected after one that arrived in the place of another',
    [enter(1, { marker: 90 }, free, replaced), enter(2, { marker: 100 }, { marker: 90 }, {}, [1])],
    { marker: 90 },
    [{}, { sent: { marker: 100 } }],
  ],
  [
    'the server had another reason, which was mended since',
    [
      enter(1, { marker: 100 }, free, { ...refused, lastError: 'VALIDATION_ERROR' }),
      enter(2, { marker: 101 }, { marker: 100 }, {}, [1]),
    ],
    {},
    [{}, { sent: { marker: 101 } }],
  ],
  [
    'the server had another reason',
    [enter(1, entered, free, { ...refused, lastError: 'VALIDATION_ERROR' })],
    { physicalLabelInstalled: true },
    [{ disputed: { marker: 100, cableDrumId: drum } }],
  ],
])('what nobody has said otherwise is sent anew, the last word of the rest stays: %s', (...given) => {
  const [, queue, present, expected] = given;
  const { cableDrumId, ...end } = { ...free, version: 3, ...present };
  const ends = [{ id: testId('cableA'), side: 'A', ...end }];
  const stored = testPackage([], { cables: [testCable('cable', { ends, cableDrumId })] });
  const verdicts = new Map(judgeRefused(queue, stored).map((verdict) => [verdict.operation, verdict]));
  const outcome = queue.map((operation) => {
    const { patch, sendable } = verdicts.get(operation) ?? {};
    const after = { ...operation, ...patch };
    return {
      ...(sendable && { sent: sendable.values }),
      ...(!isArchivedCancelled(after) && { disputed: Object.fromEntries(listChanged(after)) }),
    };
  });
  expect(outcome).toEqual(expected);
});

test('a reading goes on without its drum, which its user has chosen anew at the other end since', () => {
  const payload = { marker: 100, cableDrumId: drum };
  const reading = enter(1, payload, free, refused);
  const seen = { cableDrumId: drum };
  const anew = measure(2, 'cableB', { cableDrumId: otherDrum }, { ...accepted, seen });
  const version = reading.wire.baseVersion;
  const ends = ['A', 'B'].map((side) => ({ ...free, id: testId(`cable${side}`), side, version }));
  const stored = testPackage([], { cables: [testCable('cable', { ends, cableDrumId: otherDrum })] });
  expect(judgeRefused([reading, anew], stored)).toMatchObject([{ sendable: { values: { marker: 100 } } }]);
});

test('an entry whose version was counted too high goes on with the one that is there', () => {
  const reading = enter(1, { marker: 100 }, free, refused);
  const counted = { ...reading, wire: { ...reading.wire, baseVersion: 5 } };
  const ends = [{ ...free, id: testId('cableA'), side: 'A', version: 4 }];
  const stored = testPackage([], { cables: [testCable('cable', { ends })] });
  expect(judgeRefused([counted], stored)).toMatchObject([
    { sendable: { values: { marker: 100 }, baseVersion: 4 } },
  ]);
});

test('a direction’s tick doesn’t wait for a decision about the cable’s reading', () => {
  const ends = [{ id: testId('cableA'), side: 'A', marker: 90, physicalLabelInstalled: false, version: 4 }];
  const works = [{ id: testId('direction'), connectionId: testId('cable'), prepared: false, version: 6 }];
  const stored = testPackage([[testObject('M1', { kind: 'Muffe' }), { works }]], {
    cables: [testCable('cable', { ends })],
  });
  const tick = {
    operationType: 'MUFFE_DIRECTION',
    objectType: 'MuffeCableWork',
    objectId: testId('direction'),
    payload: { prepared: true },
    dependsOn: [testId('op1')],
  } as const;
  const queue = [
    enter(1, { marker: 100 }, free, refused),
    testOperation(2, tick, { seen: { prepared: false } }),
  ];
  expect(judgeRefused(queue, stored)).toMatchObject([
    { operation: queue[1], sendable: { values: { prepared: true }, baseVersion: 6 } },
  ]);
});

test('while the device lacks its record, an entry goes on the version that its user saw', () => {
  const wire = {
    operationType: 'MUFFE_DIRECTION',
    objectType: 'MuffeCableWork',
    objectId: testId('direction'),
    payload: { prepared: true },
    baseVersion: 7,
    dependsOn: [testId('op1')],
  } as const;
  const effects = [{ resource: `${wire.objectId}|MUFFE_DIRECTION`, baseVersion: 6, delta: 1 }];
  const seen = { prepared: false };
  const queue = [{ ...enter(1, { marker: 100 }, free, refused), effects }, testOperation(2, wire, { seen })];
  expect(judgeRefused(queue, testPackage([]))).toMatchObject([{ sendable: { baseVersion: 6, seen } }]);
});

test('a refused reading outlasts an entry that only sent the other one along', () => {
  const reading = enter(1, { marker: 100 }, free, refused);
  const shown = { ...free, marker: 90 };
  const label = enter(2, { marker: 90, physicalLabelInstalled: true }, shown, accepted);
  const ends = [{ id: testId('cableA'), side: 'A', marker: 90, physicalLabelInstalled: true, version: 4 }];
  const stored = testPackage([], { cables: [testCable('cable', { ends })] });
  expect(judge([reading, label], stored)).toEqual(['', '']);
  expect(judge([reading, enter(2, { marker: 90 }, { marker: 80 }, accepted)], stored)).toEqual([
    'replaced',
    '',
  ]);
});

test('no comment is settled, whatever was written later', () => {
  const write = (sequence: number, state: Partial<QueuedOperation>) =>
    testOperation(
      sequence,
      { operationType: 'COMMENT', objectType: 'Kvz', objectId: testId('KVz 1'), payload: { text: 'Nass' } },
      state,
    );
  expect(judge([write(1, refused), write(2, accepted)], kvzWith(true, 5))).toEqual(['', '']);
});
