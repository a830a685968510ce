/*
 * Tests the closure's model as the screens receive it: built from the package first, then overlaid
 * with the queued operations. The helpers turn short texts such as "t 1 > a 1" into splices and
 * single names into cables, and the ids are derived from those names, so a splice finds its cables
 * by using the same name. Most expectations reduce the model to strings or partial objects, which
 * keeps each case down to the rule it is about.
 */
import { describe, expect, it } from 'vitest';
import type { PackageCable, SnapshotData } from '../../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../../core/contracts/work.ts';
import type { QueuedOperation } from '../../../offline/offlineTypes.ts';
import { findLatestIn } from '../../../offline/queue/findLatestIn.ts';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
} from '../../../offline/testing/workFixtures.ts';
import { buildMuffeSpliceModel } from './buildMuffeSpliceModel.ts';
import { layQueueOver } from './layQueueOver.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

/**
 * The cables from `toMuffe` carry this id at one end, which makes the other end their peer.
 */
const muffe = testObject('muffe', { kind: 'Muffe' });
/**
 * A plan that exists and isn't marked for review counts as approved. It is the default for the
 * cases that aren't about the plan.
 */
const approved: SnapshotData = { fieldPlan: { reserves: [] } };

interface Closure {
  readonly cables?: readonly PackageCable[];
  readonly splices?: readonly WorkAssignment[];
  readonly snapshot?: SnapshotData;
  readonly task?: Partial<WorkObject>;
  readonly operations?: readonly QueuedOperation[];
}

/**
 * Takes only the parts that matter to a case. `task` can change the closure itself, but its
 * assignments are always replaced by `splices`.
 */
function build({ cables = [], splices = [], snapshot = approved, task, operations = [] }: Closure) {
  const packaged = buildMuffeSpliceModel({
    task: { ...muffe, ...task, assignments: [...splices] },
    snapshot,
    cables,
    fallbackCableLabel: 'Cable',
  });
  // Runs even if there are no operations, so that every case that uses `build` sees the result of
  // both steps.
  return layQueueOver(packaged, findLatestIn(operations));
}

/** Creates a splice: "trunk 2 > kvz 1" joins tube 2 of the cable "trunk" to tube 1 of the cable "kvz". */
function splice(text: string, members: Partial<WorkAssignment> = {}): WorkAssignment {
  // "t 10 > a 2" becomes ['t', '10'] and ['a', '2'].
  const [source = '', target = ''] = text.split(' > ').map((end) => end.split(' '));
  // An end without a number has no second part and gets the tube null, as the source of "t > a 1"
  // does.
  const tubeOf = (end: readonly string[] | string) => (end[1] ? Number(end[1]) : null);
  // The id is made from the text without spaces and arrows, here "t1a1" for "t 1 > a 1". Writing
  // the same text twice gives the same id, which the case with the cable "gone" relies on.
  return testAssignment(text.replaceAll(/[^\w]/g, ''), {
    sourceCableId: testId(source[0] ?? ''),
    sourceTube: tubeOf(source),
    targetCableId: testId(target[0] ?? ''),
    targetTube: tubeOf(target),
    ...members,
  });
}

/** Creates a cable that leads to a cabinet. The cabinet has the cable's name, unless `kvz` is given. */
function toKvz(name: string, kvz = name): PackageCable {
  // Two cables with different names but the same `kvz` share the cabinet's id and must end up on
  // one card.
  return testCable(name, { kvzId: testId(`k${kvz}`), endpoints: [{ id: testId(`k${kvz}`), label: kvz }] });
}

/**
 * Has a closure at both ends and neither a cabinet nor a POP, so its peer type is MUFFE. Only the
 * far closure is listed as an endpoint, and it lends the cable its peer label.
 */
function toMuffe(name: string): PackageCable {
  const next = testId(`m${name}`);
  return testCable(name, { muffeAId: muffe.id, muffeBId: next, endpoints: [{ id: next, label: name }] });
}

const toPop = (name: string) => testCable(name, { popId: testId('pop') });

/**
 * Writes each row as source tube and target tube, with a question mark for a missing number: tube
 * 10 to tube 2 is "10-2", and no tube to tube 1 is "?-1".
 */
const tubes = (rows: readonly SpliceRow[]) =>
  rows.map((row) => `${row.sourceTubeNumber ?? '?'}-${row.targetTubeNumber ?? '?'}`).join(' ');

describe('the order of destinations', () => {
  // Expected cards are written as a title followed by the tubes. In the first case, b comes before
  // a because tube 1 leads to b and tube 2 to a. In the case with text, `Object.assign` puts
  // strings where the type wants numbers: "10" and "2" are still read as numbers, while "none"
  // counts as missing and goes last.
  it.each<[string, Closure, string[]]>([
    [
      'follows the first incoming tube, not the labels',
      { cables: [toPop('t'), toKvz('a'), toKvz('b')], splices: [splice('t 2 > a 1'), splice('t 1 > b 1')] },
      ['b: 1-1', 'a: 2-1'],
    ],
    [
      'sorts tubes as numbers, missing ones last',
      {
        cables: [toPop('t'), toKvz('a')],
        splices: [splice('t > a 1'), splice('t 10 > a 2'), splice('t 2 > a 3')],
      },
      ['a: 2-3 10-2 ?-1'],
    ],
    [
      'sorts tubes as numbers even if the package contains text',
      {
        cables: [toPop('t'), toKvz('a')],
        splices: ['10', 'none', '2'].map((sourceTube, index) =>
          Object.assign(splice(`t > a ${index + 1}`), { sourceTube }),
        ),
      },
      ['a: 2-3 10-1 ?-2'],
    ],
    [
      'sorts incoming cables by the numbers in their labels',
      {
        cables: [toPop('t10'), toPop('t2'), toKvz('a'), toKvz('b')],
        splices: [splice('t10 1 > a 1'), splice('t2 9 > b 1')],
      },
      ['b: 9-1', 'a: 1-1'],
    ],
    [
      'puts all cables to one cabinet at the position of its first tube',
      {
        cables: [toPop('t'), toKvz('a1', 'a'), toKvz('b'), toKvz('a2', 'a')],
        splices: [splice('t 3 > a1 1'), splice('t 2 > b 1'), splice('t 1 > a2 1')],
      },
      ['a: 1-1 3-1', 'b: 2-1'],
    ],
    [
      'treats another closure as a separate destination',
      {
        cables: [toPop('t'), toMuffe('m'), toKvz('a')],
        splices: [splice('t 1 > m 1'), splice('t 2 > a 1')],
      },
      ['m: 1-1', 'a: 2-1'],
    ],
    [
      'puts cabinets without splices last, sorted by label',
      { cables: [toKvz('c10'), toKvz('c2'), toPop('t'), toKvz('a')], splices: [splice('t 8 > a 1')] },
      ['a: 8-1', 'c2: ', 'c10: '],
    ],
  ])('%s', (_name, closure, expected) => {
    const { destinationCards } = build(closure);
    // The comparison covers the order of the cards as well as the order of the rows inside them.
    expect(destinationCards.map(({ title, assignments }) => `${title}: ${tubes(assignments)}`)).toEqual(
      expected,
    );
  });
});

describe('incoming and outgoing cables', () => {
  // Ends on "u", where another splice starts. That makes "u" incoming, so it gets no card and this
  // splice stays unmapped.
  const loop = splice('t 1 > u 1');
  it.each<[string, Closure, object]>([
    ['a cable from a POP is incoming', { cables: [toPop('t')] }, { incoming: ['t'] }],
    ['a cable to a cabinet is outgoing', { cables: [toKvz('a')] }, { outgoing: ['a'] }],
    ['a cable between closures is unknown without splices', { cables: [toMuffe('m')] }, { unknown: ['m'] }],
    [
      'a cable to a cabinet is incoming if splices start on it',
      { cables: [toKvz('a'), toMuffe('m')], splices: [splice('a 1 > m 1')] },
      { incoming: ['a'], outgoing: ['m'] },
    ],
    [
      'a splice between incoming cables has no destination',
      { cables: [toPop('t'), toPop('u'), toKvz('a')], splices: [loop, splice('u 2 > a 1')] },
      { incoming: ['t', 'u'], outgoing: ['a'], unmapped: [loop.id] },
    ],
    [
      'a splice to a cable outside the closure has no destination',
      { cables: [toPop('t')], splices: [splice('t 1 > gone 1')] },
      { incoming: ['t'], unmapped: [splice('t 1 > gone 1').id] },
    ],
  ])('%s', (_name, closure, expected) => {
    const model = build(closure);
    // Outgoing cables are read from the cards, so a card with several cables would show up here
    // with its primary cable only. A case names just the groups it expects to be filled, and the
    // defaults below demand that the others are empty.
    expect({
      incoming: model.incoming.map(({ cable }) => cable.label),
      outgoing: model.destinationCards.map(({ primaryCable }) => primaryCable.label),
      unknown: model.unknownCables.map(({ cable }) => cable.label),
      unmapped: model.unmappedAssignments.map(({ id }) => id),
    }).toEqual({ incoming: [], outgoing: [], unknown: [], unmapped: [], ...expected });
  });
});

// Cables whose label is only a UUID need another way to be told apart, because all four share the
// same one here.
it('tells unnamed cables apart by their marks', () => {
  const line = crypto.randomUUID();
  // Both cables lead to the cabinet "a", so the far end can't distinguish them and only the mark
  // does. The trunks below also differ in their far ends.
  const toA = ['a', 'b'].map((name) => ({ ...toKvz(name, 'a'), label: line }));
  const trunks = ['t', 'u'].map((name) => ({ ...toMuffe(name), label: line }));
  const splices = [splice('t 1 > a 1'), splice('u 1 > b 1')];
  const rows = build({ cables: [...toA, ...trunks], splices }).allAssignments;
  expect(rows.map((row) => row.sourceCableLabel)).toEqual(['Kabel 7400 · t', 'Kabel 7500 · u']);
  expect(rows.map((row) => row.targetCableLabel).sort()).toEqual(['Kabel 6100 · a', 'Kabel 6200 · a']);
});

describe('the state of a splice', () => {
  // The operation is addressed to the id `testId('s')`. It affects a splice only if that splice
  // has the same id.
  const queued = (
    operationType: 'SPLICE_START' | 'SPLICE_COMPLETE',
    syncStatus: QueuedOperation['syncStatus'],
  ) =>
    testOperation(
      1,
      {
        operationType,
        objectType: 'SpliceAssignment',
        objectId: testId('s'),
        payload: operationType === 'SPLICE_START' ? {} : { completed: true },
      },
      { syncStatus },
    );
  const done = { completed: true, version: 1 };
  // Each case gives the splice as packaged, the queued operations, and the part of the row that
  // must result. A synced completion still counts as completed although the package doesn't know
  // it yet, but it is no longer pending. Completion wins over a block and also removes the reason.
  it.each<[string, Partial<WorkAssignment>, QueuedOperation[], Partial<SpliceRow>]>([
    ['open', {}, [], { state: 'REMAINING', localPending: false }],
    [
      'marked as done on this device',
      {},
      [queued('SPLICE_COMPLETE', 'PENDING')],
      { state: 'COMPLETED', localPending: true },
    ],
    [
      'delivered, but not in the package yet',
      {},
      [queued('SPLICE_COMPLETE', 'SYNCED')],
      { state: 'COMPLETED', localPending: false },
    ],
    [
      'started on this device',
      {},
      [queued('SPLICE_START', 'PENDING')],
      { state: 'STARTED', localPending: true },
    ],
    ['blocked', { blocked: 'X' }, [], { state: 'BLOCKED', blockedReason: 'X' }],
    [
      'not blocked by a cabinet that isn’t ready',
      { blocked: 'WORK_KVZ_NOT_READY' },
      [],
      { state: 'REMAINING' },
    ],
    [
      'done although blocked',
      { blocked: 'X', progress: done },
      [],
      { state: 'COMPLETED', blockedReason: undefined },
    ],
  ])('%s', (_name, members, operations, expected) => {
    const { allAssignments } = build({ splices: [testAssignment('s', members)], operations });
    // Matching against an array also requires its length, so there must be exactly one row.
    expect(allAssignments).toMatchObject([expected]);
  });

  // Compares by identity, because a card whose splices didn't change has to remain the same
  // object.
  it('changes without replacing the objects of other destinations', () => {
    const packaged = buildMuffeSpliceModel({
      task: { ...muffe, assignments: [splice('t 1 > a 1'), splice('t 2 > b 1', { id: testId('s') })] },
      snapshot: approved,
      cables: [toPop('t'), toKvz('a'), toKvz('b')],
      fallbackCableLabel: 'Cable',
    });
    // Every call starts from the same `packaged` model, so the results don't build on each other.
    const lay = (operations: readonly QueuedOperation[]) => layQueueOver(packaged, findLatestIn(operations));
    const before = lay([]);
    const after = lay([queued('SPLICE_COMPLETE', 'PENDING')]);
    // The card at 0 belongs to "a", which tube 1 leads to. The completed splice has the id "s" and
    // is on the card of "b" at 1.
    expect(after.destinationCards[0]).toBe(before.destinationCards[0]);
    expect(after.destinationCards[1]?.cables[0]?.sourceGroups[0]?.assignments).toMatchObject([
      { state: 'COMPLETED' },
    ]);
    expect(after.summary).toMatchObject({ required: 2, completed: 1, remaining: 1, localPending: 1 });
    // An empty queue gives 0 completed again, which proves that the call before didn't write into
    // `packaged`.
    expect(lay([])).toMatchObject({ summary: { completed: 0 } });
  });
});

// An absent `fieldPlan` means an older package, while null means that there is no plan. The last
// case has an approved plan and still needs the legacy fallback, since its only splice names no
// cables.
it.each<[string, Closure, object]>([
  [
    'from an older package',
    { snapshot: {} },
    { planStatus: 'LEGACY_PACKAGE', legacyFallback: true, reservesAvailable: false },
  ],
  [
    'that is missing',
    { snapshot: { fieldPlan: null } },
    { planStatus: 'NO_PLAN', legacyFallback: false, reservesAvailable: true },
  ],
  [
    'that needs a review',
    { task: { planNeedsReview: true } },
    { planStatus: 'NEEDS_REVIEW', legacyFallback: false },
  ],
  ['that is approved', { splices: [splice('t 1 > a 1')] }, { planStatus: 'APPROVED', legacyFallback: false }],
  [
    'whose cables are unknown',
    { splices: [testAssignment('s')] },
    { planStatus: 'APPROVED', legacyFallback: true },
  ],
])('reads the status of a plan %s', (_name, closure, expected) => {
  expect(build(closure)).toMatchObject(expected);
});

// Tube 10 of "t" is listed twice but appears once. The incoming cable "t" comes before the
// outgoing "a", and the cable that isn't at the closure comes last with the fallback label. The
// entry without a connection gets no group.
it('lists reserves in the order of their cables, each tube once', () => {
  const reserve = (cable: string, number: number) => ({ connectionId: testId(cable), number });
  const reserves = [reserve('gone', 1), reserve('a', 4), reserve('t', 10), reserve('t', 9), reserve('t', 10)];
  const model = build({
    cables: [toKvz('a'), testCable('t', { popId: testId('pop'), rezizCount: 144 })],
    snapshot: { fieldPlan: { reserves: [...reserves, { connectionId: null, number: 3 }] } },
  });
  expect(model.reserves).toMatchObject([
    { cableLabel: 't · 144F', prefix: 'HK-Bd', numbers: [9, 10] },
    { cableLabel: 'a · a', prefix: 'Bd', numbers: [4] },
    { cableLabel: 'Cable', prefix: 'HK-Bd', numbers: [1] },
  ]);
  // Counts the entries as they are written: five with a cable, including the repeated one, and one
  // without.
  expect(model.summary.reserveCount).toBe(6);
});
