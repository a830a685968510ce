import { expect, test } from 'vitest';
import type { QueuedOperation } from '../offlineTypes.ts';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { type BatchTerms, selectSyncBatch } from './selectSyncBatch.ts';

const NOW = 1_000_000_000;
const OTHER_PROJECT = testId('farm');
const MINUTE = 60_000;

test.each<[name: string, queue: QueuedOperation[], selected: number[], terms?: Partial<BatchTerms>]>([
  [
    'selects at most 25 operations',
    Array.from({ length: 30 }, (_, index) => tick(index + 1)),
    Array.from({ length: 25 }, (_, index) => index + 1),
  ],
  [
    'selects operations of one project only',
    [tick(1), tick(2, {}, { projectId: OTHER_PROJECT }), tick(3)],
    [1, 3],
  ],
  ['selects a photo alone if it comes first', [photo(1), photo(2), tick(3)], [1]],
  ['stops before a photo that comes later', [tick(1), photo(2), tick(3)], [1]],
  ['resends operations of an interrupted run', [tick(1, { syncStatus: 'SYNCING' })], [1]],
  [
    'skips an operation until its next attempt is due',
    [tick(1, { nextRetryAt: NOW + 10 * MINUTE }), tick(2)],
    [2],
  ],
  ['ignores a delay from before the clock was set back', [tick(1, { nextRetryAt: NOW + 12 * MINUTE })], [1]],
  [
    'gives up an operation after five attempts, and skips its dependents',
    [tick(1, { retryCount: 5 }), tick(2, {}, { dependsOn: [1] }), tick(3)],
    [3],
  ],
  [
    'retries an operation that was given up if the user asks for it',
    [tick(1, { retryCount: 7 }), tick(2, {}, { dependsOn: [1] })],
    [1],
    { force: true },
  ],
  [
    'skips a refused operation and all that depend on it',
    [tick(1, { syncStatus: 'CONFLICT' }), tick(2, {}, { dependsOn: [1] }), tick(3, {}, { dependsOn: [2] })],
    [],
  ],
  ['skips an operation whose dependency is unknown', [tick(1, {}, { dependsOn: [99] })], []],
  [
    'selects an operation whose unknown dependency the server has applied',
    [tick(1, {}, { dependsOn: [99] })],
    [1],
    { appliedIds: new Set([testId('op99')]) },
  ],
  [
    'selects an operation whose unknown dependency counts as applied',
    [tick(1, {}, { dependsOn: [99] })],
    [1],
    { areMissingApplied: true },
  ],
  [
    'skips a marker after a write of the direction whose version it increments',
    [direction(1), marker(2), tick(3)],
    [1, 3],
  ],
  [
    'selects a marker after a refused write of its direction',
    [direction(1, { syncStatus: 'REJECTED' }), marker(2)],
    [2],
  ],
  ['selects a marker before a write of its direction', [marker(1), direction(2)], [1, 2]],
  [
    'skips a splice after an undelivered entry at its cabinet, even if that entry has to wait itself',
    [cassettes(1), cassettes(2, {}, [1]), splice(3, 'kvz'), splice(4, 'kvz2')],
    [1, 4],
  ],
  ['selects a splice before an entry at its cabinet', [splice(1, 'kvz'), cassettes(2)], [1, 2]],
  [
    'skips a splice after an entry at its cabinet that was given up, since that gets new tries',
    [cassettes(1, { retryCount: 5 }), splice(2, 'kvz')],
    [],
  ],
  [
    'selects a splice after a refused entry at its cabinet',
    [cassettes(1, { syncStatus: 'CONFLICT' }), splice(2, 'kvz')],
    [2],
  ],
  [
    'skips operations whose dependency is unanswered, and selects the others',
    Array.from({ length: 50 }, (_, index) => tick(index + 1, {}, { dependsOn: index % 2 ? [index] : [] })),
    Array.from({ length: 25 }, (_, index) => 2 * index + 1),
  ],
])('%s', (_name, queue, selected, terms = {}) => {
  expect(selectSyncBatch(queue, { now: NOW, ...terms }).map(({ localSequence }) => localSequence)).toEqual(
    selected,
  );
});

interface Wire {
  readonly projectId?: string;
  readonly dependsOn?: readonly number[];
}

function tick(
  position: number,
  state: Partial<QueuedOperation> = {},
  { dependsOn = [], ...wire }: Wire = {},
) {
  const payload = { code: 'PIPES', completed: true };
  return testOperation(
    position,
    {
      ...{ operationType: 'KVZ_CHECKLIST', objectType: 'Kvz', objectId: testId(`kvz${position}`), payload },
      ...wire,
      dependsOn: dependsOn.map((other) => testId(`op${other}`)),
    },
    state,
  );
}

function cassettes(
  position: number,
  state: Partial<QueuedOperation> = {},
  dependsOn: readonly number[] = [],
) {
  const wire = {
    operationType: 'KVZ_CASSETTES',
    objectType: 'Kvz',
    payload: { installed: position },
  } as const;
  const ids = dependsOn.map((other) => testId(`op${other}`));
  return testOperation(position, { ...wire, objectId: testId('kvz'), dependsOn: ids }, state);
}

function splice(position: number, kvz: string) {
  const wire = {
    operationType: 'SPLICE_COMPLETE',
    objectType: 'SpliceAssignment',
    payload: { completed: true },
  } as const;
  const about = { objectId: testId('pop'), pair: 'HK 1', kvzIds: [testId(kvz)] };
  return testOperation(position, { ...wire, objectId: testId(`s${position}`) }, { splice: about });
}

function photo(position: number) {
  const payload = { photoId: testId('shot') };
  return testOperation(position, {
    operationType: 'PHOTO_DELETE',
    objectType: 'Kvz',
    objectId: testId('kvz'),
    payload,
  });
}

function direction(position: number, state: Partial<QueuedOperation> = {}) {
  const wire = {
    operationType: 'MUFFE_DIRECTION',
    objectType: 'MuffeCableWork',
    payload: { prepared: true },
  } as const;
  return testOperation(position, { ...wire, objectId: testId('work') }, state);
}

function marker(position: number) {
  const effects = [{ resource: `${testId('work')}|MUFFE_DIRECTION`, baseVersion: 0, delta: 1 }];
  const wire = { operationType: 'CABLE_MARKER', objectType: 'CableEnd', payload: { marker: 12 } } as const;
  return testOperation(position, { ...wire, objectId: testId('end') }, { effects });
}
