import { expect, test } from 'vitest';
import type { OperationEffect, QueuedOperation } from '../offlineTypes.ts';
import { PROJECT_ID, testId, testOperation } from '../testing/workFixtures.ts';
import { planFieldOperation, selectCandidates, settleVersion } from './planFieldOperation.ts';

const DIRECTION = testId('work');
const RESOURCE = `${DIRECTION}|MUFFE_DIRECTION`;
const SHOWN_AT = '2026-03-01T10:00:00.000Z';
const [BEFORE, AFTER] = ['2026-03-01T09:59:59.999Z', '2026-03-01T10:00:00.001Z'];

test.each<
  [name: string, shownVersion: number, queue: QueuedOperation[], baseVersion: number, dependsOn: number[]]
>([
  ['nothing is queued', 4, [], 4, []],
  ['a write is queued', 5, [write(1, 5)], 6, [1]],
  ['two writes are queued', 3, [write(1, 3), write(2, 4)], 5, [2]],
  ['a queued marker will increment the version', 3, [marker(1, 3)], 4, [1]],
  ['a write is queued, then a marker', 3, [write(1, 3), marker(2, 3)], 5, [1, 2]],
  ['a delivered write is part of the data', 5, [write(1, 4, { ...synced(BEFORE) })], 5, []],
  ['a write was delivered after the data was issued', 4, [write(1, 4, { ...synced(AFTER) })], 5, [1]],
  [
    'another user has overwritten a write whose answer was lost',
    6,
    [write(1, 4, { syncStatus: 'RETRYABLE_ERROR', lastError: 'NETWORK_ERROR' })],
    5,
    [1],
  ],
  [
    'the server already had the state of a delivered write',
    4,
    [write(1, 4, { ...synced(AFTER, 'ALREADY_SATISFIED') })],
    4,
    [1],
  ],
  [
    'a marker whose answer was lost is part of the data',
    4,
    [marker(1, 3, { syncStatus: 'RETRYABLE_ERROR', lastError: 'NETWORK_ERROR' })],
    4,
    [1],
  ],
  [
    'a refused write is queued, with one that depends on it',
    7,
    [write(1, 3, { syncStatus: 'CONFLICT' }), write(2, 4, {}, [1])],
    7,
    [],
  ],
])(
  'plans the dependencies and the base version of a write if %s',
  (_name, shownVersion, queue, baseVersion, dependsOn) => {
    const find = (id: string) => queue.find(({ wire }) => wire.operationId === id);
    const candidates = selectCandidates({ projectId: PROJECT_ID, shownAt: SHOWN_AT }, queue, find);
    expect(planFieldOperation({ resource: RESOURCE, shownVersion }, candidates)).toEqual({
      baseVersion,
      dependsOn: dependsOn.map((position) => testId(`op${position}`)),
    });
  },
);

const SATISFIED = synced(AFTER, 'ALREADY_SATISFIED');

test.each<[name: string, before: QueuedOperation[], baseVersion: number]>([
  ['the user’s previous write has incremented the version', [write(1, 3, synced(AFTER))], 4],
  ['another user has incremented the version with the same entry', [write(1, 3, SATISFIED)], 3],
  [
    'another user has entered the same marker, which incremented the direction’s version',
    [marker(1, 3, SATISFIED)],
    4,
  ],
  [
    'another user has chosen the same drum at the other end',
    [marker(1, 3, { ...SATISFIED, seen: { marker: 12 } })],
    3,
  ],
])('a write is sent with the right version if %s', (_name, before, baseVersion) => {
  const dependsOn = before.map(({ localSequence }) => localSequence);
  const next = write(9, 4, { shownVersion: 3 }, dependsOn);
  const find = (id: string) => before.find(({ wire }) => wire.operationId === id);
  expect(settleVersion(next, find).wire.baseVersion).toBe(baseVersion);
});

function write(position: number, baseVersion: number, state = {}, dependsOn: number[] = []): QueuedOperation {
  const operation = testOperation(
    position,
    {
      operationType: 'MUFFE_DIRECTION',
      objectType: 'MuffeCableWork',
      objectId: DIRECTION,
      payload: { prepared: true },
      dependsOn: dependsOn.map((other) => testId(`op${other}`)),
    },
    state,
  );
  return { ...operation, wire: { ...operation.wire, baseVersion } };
}

/** A marker at a cable end, which also increments the version of the end's direction. */
function marker(position: number, baseVersion: number, state = {}): QueuedOperation {
  const effects: OperationEffect[] = [{ resource: RESOURCE, baseVersion, delta: 1 }];
  const wire = { operationType: 'CABLE_MARKER', objectType: 'CableEnd', payload: { marker: 12 } } as const;
  return testOperation(position, { ...wire, objectId: testId('end') }, { effects, ...state });
}

function synced(appliedAt: string, resolution?: string) {
  return {
    syncStatus: 'SYNCED',
    serverResult: { applied: true, appliedAt, ...(resolution && { resolution }) },
  };
}
