import { expect, test } from 'vitest';
import type { SpliceOperationType } from '../../../core/contracts/operations.ts';
import type { WorkAssignment, WorkObject } from '../../../core/contracts/work.ts';
import type { QueuedOperation } from '../../../offline/offlineTypes.ts';
import { testAssignment, testId, testOperation } from '../../../offline/testing/workFixtures.ts';
import { buildPopSpliceRows, type PopSpliceRow } from './buildPopSpliceRows.ts';

const plan = { id: testId('plan'), version: 1, signature: 's'.repeat(64) };
const offline = { objectId: testId('P1'), plan };
const approved = { fieldPlan: { reserves: [] } };

function splice(name: string, members: Partial<WorkAssignment> = {}): WorkAssignment {
  return testAssignment(name, { evs: 1, cassette: 1, position: 'A', offline, ...members });
}

function queued(type: SpliceOperationType, state: Partial<QueuedOperation> = {}): QueuedOperation {
  const payload = type === 'SPLICE_COMPLETE' ? { completed: true } : {};
  const wire = {
    operationType: type,
    objectType: 'SpliceAssignment',
    objectId: testId('one'),
    payload,
  } as const;
  return testOperation(1, wire, state);
}

const started = { progress: { completed: false, startedAt: '2026-03-01T08:00:00.000Z', version: 1 } };
const done = { progress: { completed: true, version: 2 } };
const refused = { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' } as const;
const free = { canStart: true, canComplete: true };
const shut = { canStart: false, canComplete: false };

interface Case {
  readonly splice?: Partial<WorkAssignment>;
  readonly queue?: QueuedOperation[];
  readonly planNeedsReview?: boolean;
  readonly row: Partial<PopSpliceRow>;
}

test.each<[string, Case]>([
  ['not started', { row: { state: 'waiting', ...free } }],
  ['started', { splice: started, row: { state: 'started', canStart: false, canComplete: true } }],
  ['done', { splice: done, row: { state: 'completed', confirmed: true, ...shut } }],
  [
    'a pending start',
    { queue: [queued('SPLICE_START')], row: { state: 'pending', canStart: false, canComplete: true } },
  ],
  [
    'a completion that will be retried',
    {
      queue: [queued('SPLICE_COMPLETE', { syncStatus: 'RETRYABLE_ERROR' })],
      row: { state: 'pending', ...shut },
    },
  ],
  [
    'a delivered completion that the package doesn’t contain yet',
    {
      queue: [queued('SPLICE_COMPLETE', { syncStatus: 'SYNCED' })],
      row: { state: 'completed', confirmed: true, queued: false, ...shut },
    },
  ],
  [
    'a delivered start that the package doesn’t contain yet',
    {
      queue: [queued('SPLICE_START', { syncStatus: 'SYNCED' })],
      row: { state: 'started', canStart: false, canComplete: true },
    },
  ],
  [
    'a refused start',
    { queue: [queued('SPLICE_START', refused)], row: { state: 'conflict', reason: 'STALE_WRITE', ...shut } },
  ],
  [
    'a refused start that was discarded',
    {
      queue: [queued('SPLICE_START', { syncStatus: 'REJECTED', lastError: 'OFFLINE_CANCELLED' })],
      row: { state: 'waiting', ...free },
    },
  ],
  [
    'a cabinet that isn’t ready',
    {
      splice: { blocked: 'WORK_KVZ_NOT_READY' },
      row: { state: 'blocked', reason: 'WORK_KVZ_NOT_READY', ...shut },
    },
  ],
  [
    'done although the cabinet isn’t ready',
    {
      splice: { ...done, blocked: 'WORK_KVZ_NOT_READY' },
      row: { state: 'completed', reason: 'WORK_KVZ_NOT_READY' },
    },
  ],
  [
    'no approved plan',
    { splice: { offline: undefined }, row: { state: 'blocked', reason: undefined, ...shut } },
  ],
  [
    'a plan that needs a review',
    { planNeedsReview: true, row: { state: 'blocked', reason: 'OFFLINE_PLAN_CHANGED', ...shut } },
  ],
  ...[{ evs: 0 }, { evs: null }, { cassette: 4 }, { position: null }].map((place): [string, Case] => [
    `an invalid position: ${JSON.stringify(place)}`,
    { splice: place, row: { state: 'blocked', reason: 'INVALID_TUBE_MAPPING', mapped: false, ...shut } },
  ]),
])(
  'returns the state of a splice and its allowed steps: %s',
  (_, { splice: members, queue, planNeedsReview, row }) => {
    const { rows } = buildPopSpliceRows(
      { assignments: [splice('one', members)], planNeedsReview },
      approved,
      queue,
    );
    expect(rows).toEqual([expect.objectContaining(row)]);
  },
);

test('reports splices that share a position or an id as conflicts', () => {
  const assignments = [splice('one'), splice('two'), splice('same', { evs: 2 }), splice('same', { evs: 3 })];
  const { rows, counts } = buildPopSpliceRows({ assignments }, approved);
  expect(rows.map(({ id, evs }) => [id, evs])).toEqual([
    [testId('one'), 1],
    [testId('two'), 1],
    [testId('same'), 3],
  ]);
  const { state, reason, canStart, canComplete } = rows[0] ?? {};
  expect({ state, reason, canStart, canComplete }).toEqual({
    state: 'conflict',
    reason: 'INVALID_TUBE_MAPPING',
    ...shut,
  });
  expect(counts.conflict).toBe(3);
});

test('offers only the EVS that an approved plan uses, sorted by number', () => {
  const task: Pick<WorkObject, 'assignments'> = {
    assignments: [
      splice('a', { evs: 10 }),
      splice('b', { evs: 2, ...done }),
      splice('c', { evs: 2, position: 'B' }),
      splice('d', { evs: 7, cassette: 4 }),
      splice('e', { evs: 8, offline: null }),
    ],
  };
  expect(buildPopSpliceRows(task, approved)).toMatchObject({ evs: [2, 10], required: 5, completed: 1 });
  for (const fieldPlan of [null, undefined]) {
    const { evs, counts } = buildPopSpliceRows(task, { fieldPlan });
    expect([evs, counts.completed, counts.blocked]).toEqual([[], 1, 4]);
  }
});
