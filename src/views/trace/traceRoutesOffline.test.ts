import { expect, test } from 'vitest';
import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { RouteStep, TraceKind } from '../../core/contracts/routeTrace.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { deepFreeze } from '../../offline/vault/deepFreeze.ts';
import { type DarkEnd, findDarkEnd } from './findDarkEnd.ts';
import { summarizeRoutes } from './summarizeRoutes.ts';
import { traceRoutesOffline } from './traceRoutesOffline.ts';

// The network is kvz ─drop─ near ─feeder─ far ─trunk─ pop. Tube 1 of the cabinet is spliced through to EVS 7.
const cables = {
  drop: { kvzId: testId('kvz'), muffeAId: testId('near') },
  feeder: { muffeAId: testId('near'), muffeBId: testId('far') },
  trunk: { muffeAId: testId('far'), popId: testId('pop') },
} satisfies Record<string, Partial<PackageCable>>;

/** `tubes` names the spliced tubes, like "drop 1 > feeder 4". At the POP there is only the first one. */
function splice(name: string, tubes: string, members: Partial<WorkAssignment> = {}): WorkAssignment {
  const [source = [], target = []] = tubes.split(' > ').map((tube) => tube.split(' '));
  return testAssignment(name, {
    plan: { status: 'APPROVED' },
    sourceCableId: testId(source[0] ?? ''),
    sourceTube: Number(source[1]),
    ...(target[0] && { targetCableId: testId(target[0]), targetTube: Number(target[1]) }),
    ...members,
  });
}
const done = { progress: { completed: true, version: 1 } };
const atEvs = { kind: 'POP_EVS_SPLICE', evs: 7, cassette: 2, position: 'A' } as const;

interface Changes {
  readonly near?: readonly WorkAssignment[];
  readonly far?: readonly WorkAssignment[];
  readonly pop?: readonly WorkAssignment[];
  /** For example "far trunk 2": the closure "far" keeps tube 2 of the cable "trunk" in reserve. */
  readonly reserve?: string;
  readonly missing?: string;
  readonly kvz?: SnapshotData;
  /**
   * `at`: the houses to which "feeder 4" leads from the closure "near". `of`: the cable's name in their
   * documentation.
   */
  readonly houses?: { readonly of: string; readonly at: readonly string[] };
}

const houseTube = { sourceTube: 4, fibers: 4, note: null };

function network(changes: Changes = {}, members: Partial<StoredPackage> = {}): StoredPackage {
  const {
    near = [splice('near1', 'drop 1 > feeder 4', done)],
    far = [splice('far1', 'feeder 4 > trunk 9', done)],
    pop = [splice('pop1', 'trunk 9', { ...atEvs, ...done })],
  } = changes;
  const [holder, cable = '', tube] = changes.reserve?.split(' ') ?? [];
  const at = (name: string, object: Partial<WorkObject>): [WorkObject, SnapshotData] => [
    testObject(name, object),
    name === holder
      ? { fieldPlan: { reserves: [{ connectionId: testId(cable), number: Number(tube) }] } }
      : {},
  ];
  const objects: [WorkObject, SnapshotData][] = [
    [testObject('kvz', { label: 'KVz 3' }), changes.kvz ?? {}],
    at('near', {
      kind: 'Muffe',
      label: 'S 1 · M 1',
      assignments: [...near],
      houseDropDocumentation: changes.houses?.at.map((targetLabel) => {
        return { id: testId(targetLabel), ...houseTube, sourceCable: changes.houses?.of ?? '', targetLabel };
      }),
    }),
    at('far', { kind: 'Muffe', label: `INTERNAL-${testId('far')}`, assignments: [...far] }),
    at('pop', { kind: 'Pop', label: 'PoP Nord', assignments: [...pop] }),
  ];
  return deepFreeze(
    testPackage(
      objects.filter(([{ id }]) => id !== testId(changes.missing ?? '')),
      {
        cables: Object.entries(cables)
          .filter(([name]) => name !== changes.missing)
          .map(([name, ends]) => testCable(name, ends)),
        ...members,
      },
    ),
  );
}

function trace(
  stored: StoredPackage,
  root = 'Kvz kvz',
  queue: readonly QueuedOperation[] = [],
  assignment?: string,
) {
  const [kind, name = ''] = root.split(' ');
  const options = { assignmentId: assignment && testId(assignment) };
  return traceRoutesOffline(stored, kind as TraceKind, testId(name), queue, options);
}

const names = Object.fromEntries(
  ['kvz', 'near', 'far', 'pop', 'drop', 'feeder', 'trunk'].map((name) => [testId(name), name]),
);
function readStep(step: RouteStep): string {
  if (step.type === 'CABLE') return `${names[step.id]} ${step.tubeNumber}`;
  if (step.type === 'KVZ') return `${names[step.id]}`;
  const place = names[step.type === 'MUFFE' ? step.id : step.popId];
  return `${place} ${step.state}${step.type === 'MUFFE' && step.isTransit ? ' transit' : ''}`;
}
const readPath = (steps: readonly RouteStep[]) => steps.map(readStep).join(', ');

const wholePath = 'kvz, drop 1, near COMPLETED, feeder 4, far COMPLETED transit, trunk 9, pop COMPLETED';

test.each(['Kvz kvz', 'Muffe near', 'Muffe far', 'Pop pop', 'CableConnection feeder'])(
  'starting at %s, traces the same path from the cabinet to the EVS',
  (root) => {
    const found = trace(network(), root);
    expect(found?.routes.map(({ steps }) => readPath(steps))).toEqual([wholePath]);
    expect(found).toMatchObject({ warnings: [], partialOffline: false });
    expect(found?.routes[0]).toMatchObject({
      status: 'COMPLETE',
      kvz: { label: 'KVz 3' },
      pop: { label: 'PoP Nord' },
      evs: { number: 7, cassette: 2, position: 'A', rezizRange: null },
      completedSplices: 3,
      totalSplices: 3,
      transitMuffeCount: 1,
    });
    expect(found?.summary).toMatchObject({ totalRoutes: 1, completeToPop: 1, completeToKvz: 1 });
  },
);

const open = splice('near1', 'drop 1 > feeder 4');
const started = { progress: { completed: false, version: 1, startedAt: '2026-03-01T08:30:00Z' } };
const nothingDone = {
  near: [open],
  far: [splice('far1', 'feeder 4 > trunk 9')],
  pop: [splice('pop1', 'trunk 9', atEvs)],
};
test.each<{ when: string; changes: Changes; status: string; path: string }>([
  { when: 'nothing is spliced', changes: nothingDone, status: 'NOT_STARTED', path: 'near NOT_STARTED' },
  {
    when: 'a splice has been started',
    changes: { ...nothingDone, near: [{ ...open, ...started }] },
    status: 'IN_PROGRESS',
    path: 'near STARTED',
  },
  { when: 'one splice is left', changes: { near: [open] }, status: 'IN_PROGRESS', path: 'near NOT_STARTED' },
  {
    when: 'a splice is blocked',
    changes: { near: [{ ...open, blocked: 'PLAN_CHANGED' }] },
    status: 'BLOCKED',
    path: 'near BLOCKED',
  },
  {
    when: 'only the cabinet is not ready',
    changes: { near: [{ ...open, blocked: 'WORK_KVZ_NOT_READY' }] },
    status: 'IN_PROGRESS',
    path: 'near NOT_STARTED',
  },
  {
    when: 'the next closure doesn’t use the tube',
    changes: { far: [] },
    status: 'INCOMPLETE',
    path: 'feeder 4, far UNPLANNED',
  },
  {
    when: 'the next splice is only a draft',
    changes: { far: [splice('far1', 'feeder 4 > trunk 9', { ...done, plan: { status: 'DRAFT' } })] },
    status: 'INCOMPLETE',
    path: 'feeder 4, far UNPLANNED',
  },
  {
    when: 'spliced tubes end in a reserve',
    changes: { far: [], reserve: 'far feeder 4' },
    status: 'COMPLETE',
    path: 'near COMPLETED, feeder 4, far RESERVE',
  },
  {
    when: 'the cabinet’s tube is a reserve',
    changes: { near: [], reserve: 'near drop 1' },
    status: 'RESERVE',
    path: 'kvz, drop 1, near RESERVE',
  },
  {
    when: 'the splices lead in a circle',
    changes: {
      near: [splice('near1', 'drop 1 > feeder 4', done), splice('near2', 'feeder 5 > drop 1', done)],
      far: [splice('far1', 'feeder 4 > feeder 5', done)],
    },
    status: 'COMPLETE',
    path: 'feeder 5, near COMPLETED',
  },
  {
    when: 'the package lacks the next closure',
    changes: { missing: 'far' },
    status: 'INCOMPLETE',
    path: 'feeder 4, far UNPLANNED',
  },
  {
    when: 'the package lacks the next cable',
    changes: { missing: 'trunk' },
    status: 'INCOMPLETE',
    path: 'far COMPLETED',
  },
])('when $when, the path is $status', ({ changes, status, path }) => {
  const route = trace(network(changes))?.routes[0];
  expect(route?.status).toBe(status);
  expect(readPath(route?.steps ?? [])).toContain(path);
  expect(route?.blockedReasons).toEqual(status === 'BLOCKED' ? ['PLAN_CHANGED'] : []);
  expect(route?.warnings).toEqual(
    changes.missing ? ['PARTIAL_OFFLINE'] : path.startsWith('feeder 5') ? ['CYCLE_DETECTED'] : [],
  );
});

const completeNear = (sequence: number, state: Partial<QueuedOperation> = {}) =>
  testOperation(
    sequence,
    {
      operationType: 'SPLICE_COMPLETE',
      objectType: 'SpliceAssignment',
      objectId: testId('near1'),
      payload: { completed: true },
    },
    state,
  );

test.each([
  { queue: [completeNear(1)], state: 'COMPLETED', status: 'COMPLETE' },
  { queue: [completeNear(1, { syncStatus: 'CONFLICT' })], state: 'CONFLICT', status: 'CONFLICT' },
  { queue: [completeNear(1, { syncStatus: 'REJECTED' })], state: 'NOT_STARTED', status: 'IN_PROGRESS' },
])('shows a queued splice as $state', ({ queue, state, status }) => {
  const route = trace(network({ near: [open] }), 'Kvz kvz', queue)?.routes[0];
  expect(readPath(route?.steps ?? [])).toContain(`near ${state}`);
  expect(route?.status).toBe(status);
});

test('sorts paths in natural order, and returns only the path of a splice if asked for it', () => {
  const near = [10, 2].map((tube) => splice(`near${tube}`, `drop ${tube} > feeder ${tube}`));
  const stored = network({ near, far: [splice('far1', 'feeder 2 > trunk 1')], pop: [] });
  const firstTubes = (assignment?: string) =>
    trace(stored, 'Muffe near', [], assignment)?.routes.map(({ steps }) => readPath(steps.slice(1, 2)));

  expect(firstTubes()).toEqual(['drop 2', 'drop 10']);
  expect(firstTubes('near10')).toEqual(['drop 10']);
  expect(firstTubes('other')).toEqual([]);
  expect(summarizeRoutes(trace(stored)?.routes ?? [])).toMatchObject({
    total: 2,
    incomplete: 2,
    complete: 0,
  });
});

test('lists paths without a cabinet first', () => {
  const near = [splice('used', 'drop 2 > feeder 2'), splice('loose', 'feeder 9 > feeder 12')];
  const routes = trace(network({ near, far: [], pop: [] }), 'Muffe near')?.routes;
  expect(routes?.map(({ kvz }) => kvz !== null)).toEqual([false, true]);
});

test('lists a path once, even if it runs through a cable twice', () => {
  const stored = network({ far: [splice('far1', 'feeder 4 > feeder 5')] });
  expect(trace(stored, 'CableConnection feeder')?.routes.map(({ steps }) => readPath(steps))).toEqual([
    'kvz, drop 1, near COMPLETED, feeder 4, far NOT_STARTED transit, feeder 5, near UNPLANNED',
  ]);
});

test.each([
  [{}, true],
  [{ installedCassettes: 3 }, false],
  [{ checklist: [] }, false],
])(
  'a cabinet is only ready once its checklist is done and all cassettes are installed: %j',
  (change, ready) => {
    const kvz = {
      checklist: [
        { code: 'PIPES', completed: true, version: 1 },
        { item: { code: 'CASSETTES' }, completed: false, version: 1 },
      ],
      plannedCassettes: 4,
      installedCassettes: 4,
      ...change,
    };
    expect(trace(network({ kvz }))?.routes[0]?.kvz?.ready).toBe(ready);
  },
);

test.each<{ end: string; changes: Changes; dark?: DarkEnd }>([
  { end: 'an EVS', changes: {} },
  {
    end: 'a closure’s reserve',
    changes: { far: [], reserve: 'far feeder 4' },
    dark: { label: 'Muffe', isReserve: true },
  },
  {
    end: 'the POP’s reserve',
    changes: { pop: [], reserve: 'pop trunk 9' },
    dark: { label: 'PoP Nord', isReserve: true },
  },
  {
    end: 'a closure without a plan for the tube',
    changes: { far: [] },
    dark: { label: 'Muffe', isReserve: false },
  },
  { end: 'a closure that the device lacks', changes: { missing: 'far' } },
  { end: 'a cable that the device lacks', changes: { missing: 'trunk' } },
  { end: 'a reserve of the cabinet', changes: { near: [], reserve: 'near drop 1' } },
])('detects whether a path that ends at $end lacks light', ({ changes, dark }) => {
  const route = trace(network(changes))?.routes[0];
  expect(route && findDarkEnd(route)).toEqual(dark);
});

test('detects that two cabinets connected only to each other have no light', () => {
  const ends = { muffeAId: testId('near'), endpoints: [{ id: testId('other'), label: 'KVz 4' }] };
  const joined = [testCable('drop', cables.drop), testCable('feeder', { ...ends, kvzId: testId('other') })];
  const [route] = trace(network({}, { cables: joined }))?.routes ?? [];
  expect(route && findDarkEnd(route)).toEqual({ label: 'KVz 4', isReserve: false });
});

test('ends a path at the houses that its last closure documents, with or without light', () => {
  const readHouse = (changes: Changes, members?: Partial<StoredPackage>) => {
    const route = trace(network({ near: [], ...changes }, members), 'Pop pop')?.routes[0];
    const [first] = route?.steps ?? [];
    return [first?.type === 'MUFFE' && first.house, route && findDarkEnd(route)?.label];
  };
  const at = ['Ahornweg 3', 'Ahornweg 5'];
  expect(readHouse({ houses: { of: 'feeder', at } })).toEqual(['Ahornweg 3, Ahornweg 5', undefined]);
  expect(readHouse({ houses: { of: 'feeder', at }, pop: [], reserve: 'pop trunk 9' })).toEqual([
    'Ahornweg 3, Ahornweg 5',
    'PoP Nord',
  ]);
  expect(readHouse({ houses: { of: 'drop', at } })).toEqual([undefined, undefined]);
  const onlyCable = [testCable('feeder', cables.feeder), testCable('trunk', cables.trunk)];
  expect(readHouse({ houses: { of: 'its former name', at } }, { cables: onlyCable })).toEqual([
    'Ahornweg 3, Ahornweg 5',
    undefined,
  ]);
});

test('shows the names of closures and POPs, never a record id', () => {
  const steps = trace(network())?.routes[0]?.steps;
  expect(steps?.filter(({ type }) => type === 'MUFFE')).toMatchObject([
    { label: 'S 1 · M 1', schachtNumber: 'S 1', designation: 'M 1' },
    { label: 'Muffe', schachtNumber: '', designation: 'Muffe' },
  ]);
});

test('traces only objects in the package, and marks the trace of a partial package', () => {
  expect(trace(network(), 'Muffe kvz')).toBeNull();
  expect(trace(network(), 'CableConnection kvz')).toBeNull();
  expect(traceRoutesOffline(null, 'Kvz', testId('kvz'))).toBeNull();
  const part = { totalObjects: 9, loadedObjects: 4, complete: false };
  expect(trace(network({ near: [], far: [], pop: [] }, { preparation: part }))).toMatchObject({
    partialOffline: true,
    warnings: ['PARTIAL_OFFLINE'],
    routes: [],
  });
});
