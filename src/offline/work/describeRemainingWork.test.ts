import { describe, expect, test } from 'vitest';
import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import type { StoredPackage } from '../offlineTypes.ts';
import { applyPendingOperations } from '../packages/applyPendingOperations.ts';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../testing/workFixtures.ts';
import { describeRemainingWork } from './describeRemainingWork.ts';
import { remainingWorkStatus } from './workStatus.ts';

const describeWork = (object: WorkObject, data: SnapshotData, cables: PackageCable[] = []) =>
  describeRemainingWork(testPackage([[object, data]], { cables }), object);
const entry = (code: string, completed = false) => ({ id: testId(code), code, completed, version: 0 });
const kvzEntry = (code: string, completed = false) => ({ ...entry(code, completed), item: { code } });
const KVZ_CODES = ['PIPES', 'GAS_STOPS', 'CABLE', 'CASSETTES', 'END_CAPS', 'CABLE_PREPARATION'];
const labels = (items: readonly { label: string }[]) => items.map(({ label }) => label);

describe('the remaining work of a cabinet', () => {
  test('lists the checklist items, and counts the cassettes', () => {
    const work = describeWork(testObject('kvz'), {
      plannedCassettes: 12,
      installedCassettes: 4,
      checklist: KVZ_CODES.map((code) => kvzEntry(code, code !== 'END_CAPS')),
    });
    expect(work.remaining).toMatchObject([
      { category: 'CASSETTES', label: 'checklist.CASSETTES', done: 4, total: 12 },
      { category: 'END_CAPS', label: 'checklist.END_CAPS' },
    ]);
    expect(work.completed).toHaveLength(4);
    expect(work.installationUnits).toEqual({ done: 4, total: 6, known: true });
    expect(work.warnings).toEqual([]);
  });

  test('contains a warning if a checklist item is missing', () => {
    const checklist = KVZ_CODES.filter((code) => code !== 'END_CAPS').map((code) => kvzEntry(code));
    const work = describeWork(testObject('kvz'), { checklist });
    expect(work.installationUnits.known).toBe(false);
    expect(labels(work.warnings)).toEqual(['remaining.incomplete']);
  });
});

describe('the remaining work of a closure', () => {
  const muffe = testObject('muffe', { kind: 'Muffe' });
  const checklist = [entry('ENCLOSURE', true), entry('CABLE')];

  test('lists checklist items, cassettes, directions and the confirmation', () => {
    const connection = { cableDesignation: null, lineIdentifier: 'L1' };
    const works = [{ id: testId('dir'), prepared: false, connection, version: 0 }];
    expect(describeWork(muffe, { checklist, works, connectionsConfirmed: false }).items).toMatchObject([
      { label: 'network.checklist.ENCLOSURE', completed: true },
      { label: 'network.checklist.CABLE' },
      { category: 'CASSETTES', completed: false },
      { category: 'DIRECTIONS', context: 'L1' },
      { category: 'CONNECTIONS', reason: undefined },
    ]);
    expect(describeWork(muffe, { checklist }).items.at(-1)).toMatchObject({
      category: 'CONNECTIONS',
      reason: 'WORK_DEPENDENCY_UNKNOWN',
    });
  });

  test.each([
    [6, true],
    [8, false],
    [12, true],
    [null, false],
  ])('with %s cassettes installed, lists the cassettes as completed: %s', (installedCassettes, completed) => {
    const { items } = describeWork(muffe, { checklist, installedCassettes });
    expect(items.find(({ id }) => id === 'muffe-cassettes')).toMatchObject({ completed });
  });

  test('has neither directions nor splices nor a plan if it is a house distribution', () => {
    const house = { ...muffe, progress: { percent: 0 }, assignments: [testAssignment('splice')] };
    const work = describeWork(house, { checklist, isHouseDistribution: true });
    expect(labels(work.items)).toEqual([
      'houseDistribution.checklist.ENCLOSURE',
      'houseDistribution.checklist.CABLE',
      'materials.muffeCassettes.heading',
    ]);
    expect(work.assignments).toEqual([]);
  });

  test('lists splices of approved plans, with one warning per blocking cause and none for an unready cabinet', () => {
    const cables = { sourceCable: 'M1', sourceTube: 3, fibers: 12 };
    const assignments = [
      testAssignment('s1', { ...cables, targetCable: 'M2', targetTube: 4, blocked: 'WORK_PLAN_CHANGED' }),
      testAssignment('s2', { ...cables, evs: 7, kind: 'POP_EVS_SPLICE', blocked: 'WORK_PLAN_CHANGED' }),
      testAssignment('s3', { ...cables, blocked: 'WORK_KVZ_NOT_READY', plan: { status: 'APPROVED' } }),
      testAssignment('s4', { plan: { status: 'DRAFT' } }),
    ];
    const work = describeWork({ ...muffe, assignments }, { checklist });
    expect(work.items.filter(({ category }) => category === 'SPLICES')).toMatchObject([
      { label: 'remaining.splice', context: 'M1 · HK-Bd 3 → M2 4', done: 0, total: 12 },
      { label: 'remaining.evsSplice', context: 'M1 · HK-Bd 3 → EVS 7', reason: 'WORK_PLAN_CHANGED' },
      { id: testId('s3'), reason: undefined },
    ]);
    expect(work.warnings).toMatchObject([
      { id: 'dependency:WORK_PLAN_CHANGED', label: 'remaining.dependency' },
    ]);
  });
});

test('the remaining work of a POP is its installation, once the server has reported its state', () => {
  const pop = testObject('pop', { kind: 'Pop' });
  expect(describeWork(pop, { installationCompleted: true }).installationUnits).toEqual({
    done: 1,
    total: 1,
    known: true,
  });
  expect(describeWork(pop, {}).installationUnits.known).toBe(false);
});

describe('warnings', () => {
  const pop = testObject('pop', { kind: 'Pop' });
  const end = (side: string, members = {}) => ({
    id: testId(side),
    side,
    marker: '7',
    version: 0,
    ...members,
  });
  const cableAtPop = (...ends: PackageCable['ends']) => testCable('c1', { popId: pop.id, ends });

  test.each<[string, PackageCable, object[], string]>([
    ['two marked ends', cableAtPop(end('A'), end('B', { marker: 0 })), [], 'ACTIVE'],
    [
      'an unmarked end',
      cableAtPop(end('A', { marker: '' }), end('B')),
      [{ label: 'remaining.markerData', missingSides: ['A'], done: 1, total: 2, context: 'c1' }],
      'ACTIVE',
    ],
    ['a single end', cableAtPop(end('A')), [{ label: 'remaining.markerData', missingSides: [] }], 'ACTIVE'],
    [
      'a missing label',
      cableAtPop(end('A', { physicalLabelInstalled: false }), end('B')),
      [{ label: 'remaining.physicalLabels' }],
      'ACTIVE',
    ],
    [
      'a doubtful scale',
      cableAtPop(end('A', { markerIssue: 'SCALE' }), end('B')),
      [{ label: 'remaining.markerData', reason: 'remaining.markerIssue' }],
      'BLOCKED',
    ],
  ])('for a cable with %s', (_, cable, warnings, status) => {
    const work = describeWork(pop, { installationCompleted: false }, [cable]);
    expect(work.warnings).toMatchObject(warnings);
    expect(work.warnings).toHaveLength(warnings.length);
    expect(remainingWorkStatus(work)).toBe(status);
  });

  test.each<[string, Partial<WorkObject>, SnapshotData, string, string]>([
    ['a plan to review', { planNeedsReview: true }, {}, 'compactWork.planReview', 'BLOCKED'],
    ['an incomplete plan', { progress: { percent: null } }, {}, 'remaining.planMissing', 'ACTIVE'],
    [
      'an open issue',
      {},
      { issues: [{ id: testId('i'), code: 'GAS_STOP_MISSING', active: true }] },
      'issueCodes.GAS_STOP_MISSING',
      'BLOCKED',
    ],
    [
      'an open issue about a cable length',
      {},
      { issues: [{ id: testId('i'), code: 'CABLE_LENGTH_MISSING', active: true }] },
      'issueCodes.CABLE_LENGTH_MISSING',
      'ACTIVE',
    ],
  ])('for an object with %s', (_, object, data, label, status) => {
    const work = describeWork({ ...pop, ...object }, { installationCompleted: true, ...data });
    expect(labels(work.warnings)).toEqual([label]);
    expect(remainingWorkStatus(work)).toBe(status);
  });

  test('for an object without a snapshot', () => {
    const work = describeRemainingWork(testPackage([]), pop);
    expect(work).toMatchObject({ snapshot: null, items: [], warnings: [{ label: 'remaining.incomplete' }] });
  });
});

test('a pending operation only changes the description of its own object', () => {
  const [kvz, muffe] = [testObject('kvz'), testObject('muffe', { kind: 'Muffe' })];
  const stored = testPackage([
    [kvz, { checklist: [kvzEntry('PIPES')] }],
    [muffe, { checklist: [entry('CABLE')] }],
  ]);
  const tick = testOperation(1, {
    operationType: 'KVZ_CHECKLIST',
    objectType: 'Kvz',
    objectId: kvz.id,
    payload: { code: 'PIPES', completed: true },
  });
  const describeAll = (workPackage: StoredPackage) =>
    workPackage.objects.map((object) => describeRemainingWork(workPackage, object));
  const [kvzBefore, muffeBefore] = describeAll(stored);
  const [kvzAfter, muffeAfter] = describeAll(applyPendingOperations(stored, [tick]));
  expect(kvzBefore).toMatchObject({ local: false, completed: [] });
  expect(kvzAfter).toMatchObject({ local: true, completed: [{ category: 'PIPES', local: true }] });
  expect(muffeAfter).toBe(muffeBefore);
});
