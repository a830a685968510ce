import { describe, expect, test } from 'vitest';
import type { QueuedOperation } from '../offlineTypes.ts';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../testing/workFixtures.ts';
import { deepFreeze } from '../vault/deepFreeze.ts';
import { applyPendingOperations } from './applyPendingOperations.ts';

const kvz = testId('kvz');
const muffe = testId('muffe');
const pop = testId('pop');
const direction = testId('dir');
const splice = testId('splice');

// Frozen like a stored package, so that an overlay that modifies it would throw.
const stored = deepFreeze(
  testPackage(
    [
      [
        testObject('kvz'),
        {
          plannedCassettes: 12,
          installedCassettes: 4,
          checklist: [
            { id: testId('pipes'), item: { code: 'PIPES' }, completed: false, version: 0 },
            { id: testId('cassettes'), item: { code: 'CASSETTES' }, completed: false, version: 0 },
          ],
        },
      ],
      [
        testObject('muffe', {
          kind: 'Muffe',
          assignments: [testAssignment('splice', { blocked: 'PLAN_CHANGED' })],
        }),
        {
          checklist: [{ code: 'CABLE', completed: false, version: 0 }],
          works: [{ id: direction, prepared: false, version: 0 }],
        },
      ],
      [testObject('pop', { kind: 'Pop' }), { installationCompleted: false }],
    ],
    {
      cables: [
        testCable('cable', {
          ends: [
            { id: testId('endA'), side: 'A', marker: '10.25', version: 0 },
            { id: testId('endB'), side: 'B', marker: null, version: 0 },
          ],
        }),
        testCable('odd', {
          ends: [
            { id: testId('oddA'), side: 'A', marker: 1, version: 0 },
            { id: testId('oddB'), side: 'B', marker: 9, markerIssue: 'SCALE', version: 0 },
          ],
        }),
      ],
    },
  ),
);

const tickPipes = (sequence: number, completed: boolean, state: Partial<QueuedOperation> = {}) =>
  testOperation(
    sequence,
    {
      operationType: 'KVZ_CHECKLIST',
      objectType: 'Kvz',
      objectId: kvz,
      payload: { code: 'PIPES', completed },
    },
    state,
  );
const confirmedAt = (appliedAt: string) =>
  ({ syncStatus: 'SYNCED', serverResult: { applied: true, appliedAt } }) as const;

const overlaid = (...queue: QueuedOperation[]) => {
  const { objects, snapshots, cables } = applyPendingOperations(stored, queue);
  const dataOf = (id: string) => snapshots.find((snapshot) => snapshot.id === id)?.data;
  return {
    objects,
    cables,
    kvz: dataOf(kvz),
    muffe: dataOf(muffe),
    pop: dataOf(pop),
    assignment: objects[1]?.assignments?.[0],
  };
};

describe('an overlay', () => {
  test('shows a checked item in its checklist, its snapshot and its object', () => {
    const shown = overlaid(tickPipes(1, true));
    expect(shown.kvz).toMatchObject({ local: true, checklist: [{ completed: true, local: true }, {}] });
    expect(shown.kvz?.checklist?.[1]).not.toHaveProperty('local');
    expect(shown.objects[0]).toHaveProperty('local', true);
    expect(shown.objects[1]).toBe(stored.objects[1]);
  });

  test.each([
    [4, false],
    [12, true],
  ])(
    'shows %i cassettes at a cabinet, and completes their item only if all are installed',
    (installed, completed) => {
      const operation = testOperation(1, {
        operationType: 'KVZ_CASSETTES',
        objectType: 'Kvz',
        objectId: kvz,
        payload: { installed },
      });
      expect(overlaid(operation).kvz).toMatchObject({
        installedCassettes: installed,
        checklist: [{}, { completed, local: true }],
      });
    },
  );

  test('shows the checklist item, the cassettes and the direction of a closure', () => {
    const shown = overlaid(
      testOperation(1, {
        operationType: 'MUFFE_CHECKLIST',
        objectType: 'Muffe',
        objectId: muffe,
        payload: { code: 'CABLE', completed: true },
      }),
      testOperation(2, {
        operationType: 'MUFFE_CASSETTES',
        objectType: 'Muffe',
        objectId: muffe,
        payload: { installedCassettes: 12 },
      }),
      testOperation(3, {
        operationType: 'MUFFE_DIRECTION',
        objectType: 'MuffeCableWork',
        objectId: direction,
        payload: { prepared: true },
      }),
    );
    expect(shown.muffe).toMatchObject({
      installedCassettes: 12,
      checklist: [{ completed: true, local: true }],
      works: [{ prepared: true, local: true }],
    });
  });

  test('shows a POP as installed', () => {
    const operation = testOperation(1, {
      operationType: 'POP_INSTALLATION',
      objectType: 'Pop',
      objectId: pop,
      payload: { completed: true },
    });
    expect(overlaid(operation).pop).toMatchObject({ installationCompleted: true, local: true });
  });

  test('shows a marker, the drum, and the length between both ends', () => {
    const shown = overlaid(
      testOperation(1, {
        operationType: 'CABLE_MARKER',
        objectType: 'CableEnd',
        objectId: testId('endB'),
        payload: { marker: 12.5, cableDrumId: testId('drum') },
      }),
      testOperation(2, {
        operationType: 'CABLE_MARKER',
        objectType: 'CableEnd',
        objectId: testId('oddA'),
        payload: { marker: 3 },
      }),
    );
    expect(shown.cables[0]).toMatchObject({
      local: true,
      cableDrumId: testId('drum'),
      previewLength: '2.25',
      calculatedLength: '2.25',
      ends: [{ marker: '10.25' }, { marker: 12.5, local: true }],
    });
    expect(shown.cables[1], 'no length while the scale is in doubt').toMatchObject({ previewLength: null });
  });

  test('shows a splice as started and completed, but as unblocked only after the server’s confirmation', () => {
    const target = { objectType: 'SpliceAssignment', objectId: splice } as const;
    const start = testOperation(1, { operationType: 'SPLICE_START', ...target, payload: {} });
    const complete = (state = {}) =>
      testOperation(2, { operationType: 'SPLICE_COMPLETE', ...target, payload: { completed: true } }, state);
    expect(overlaid(start, complete()).assignment).toMatchObject({
      local: true,
      blocked: 'PLAN_CHANGED',
      progress: { startedAt: start.wire.createdAt, completed: true },
    });
    expect(overlaid(complete(confirmedAt('2026-03-01T10:00:00Z'))).assignment).toMatchObject({
      confirmedOverlay: true,
      blocked: null,
    });
  });
});

describe('the operations of an overlay', () => {
  const item = (...queue: QueuedOperation[]) => overlaid(...queue).kvz?.checklist?.[0];

  test('are applied in the order of their localSequence', () => {
    expect(item(tickPipes(2, false), tickPipes(1, true))).toMatchObject({ completed: false });
  });

  test.each([
    ['before the snapshot was issued', '2026-03-01T07:59:00Z', { completed: false }],
    ['after the snapshot was issued', '2026-03-01T08:01:00Z', { completed: true, confirmedOverlay: true }],
  ])('include a delivered one only if it is newer than the snapshot: applied %s', (_, appliedAt, shown) => {
    const pipes = item(tickPipes(1, true, confirmedAt(appliedAt)));
    expect(pipes).toMatchObject(shown);
    expect(pipes).not.toHaveProperty('local');
  });

  test.each(['REJECTED', 'CONFLICT'] as const)(
    'exclude a %s one and those that depend on it',
    (syncStatus) => {
      const wait = (sequence: number, on: QueuedOperation, state = {}) => {
        const tick = tickPipes(sequence, true, state);
        return { ...tick, wire: { ...tick.wire, dependsOn: [on.wire.operationId] } };
      };
      const refused = tickPipes(1, true, { syncStatus });
      const waiting = wait(2, refused);
      expect(item(refused, waiting, wait(3, waiting))).toBe(stored.snapshots[0]?.data.checklist?.[0]);
      const delivered = wait(2, refused, confirmedAt('2026-03-01T10:00:00Z'));
      expect(
        item(refused, delivered, wait(3, delivered)),
        'a delivered operation passes no refusal on',
      ).toMatchObject({
        completed: true,
      });
    },
  );

  test('exclude those of other projects and users', () => {
    const elsewhere = tickPipes(1, true);
    for (const foreign of [{ projectId: testId('other') }, { userId: testId('other') }]) {
      expect(item({ ...elsewhere, wire: { ...elsewhere.wire, ...foreign } })).toMatchObject({
        completed: false,
      });
    }
  });
});

test('the overlay is memoized, and is the package itself if nothing is queued', () => {
  const queue = [tickPipes(1, true)];
  expect(applyPendingOperations(stored, queue)).toBe(applyPendingOperations(stored, queue));
  expect(applyPendingOperations(stored)).toBe(stored);
});

test('an overlay updated step by step equals one computed from the whole queue', () => {
  const followed = structuredClone(stored);
  const cassettes = { operationType: 'KVZ_CASSETTES', objectType: 'Kvz', objectId: kvz } as const;
  const marker = { operationType: 'CABLE_MARKER', objectType: 'CableEnd', objectId: testId('endB') } as const;
  const first = tickPipes(1, true);
  const count = testOperation(2, { ...cassettes, payload: { installed: 12 } });
  const read = testOperation(3, { ...marker, payload: { marker: 20 } });
  const undone = tickPipes(4, false);
  const queues = [
    [first],
    [first, count],
    [first, count, read, undone],
    [{ ...first, ...confirmedAt('2026-03-01T10:00:00Z') }, count, read, undone],
    [first, { ...count, syncStatus: 'CONFLICT' as const }, read],
    [],
    [read],
  ];
  for (const queue of queues) {
    const atOnce = applyPendingOperations(structuredClone(stored), queue);
    expect(applyPendingOperations(followed, queue)).toEqual(atOnce);
  }
});
