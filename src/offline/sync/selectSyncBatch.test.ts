import { expect, test } from 'vitest';
import type { QueuedOperation } from '../offlineTypes.ts';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { type BatchTerms, selectSyncBatch } from './selectSyncBatch.ts';

const NOW = 1_000_000_000;
const OTHER_PROJECT = testId('farm');
const MINUTE = 60_000;

test.each<[name: string, queue: QueuedOperation[], selected: number[], terms?: Partial<BatchTerms>]>([
  [
    'at most 25 at once',
    Array.from({ length: 30 }, (_, index) => tick(index + 1)),
    Array.from({ length: 25 }, (_, index) => index + 1),
  ],
  ['one project at a time', [tick(1), tick(2, {}, { projectId: OTHER_PROJECT }), tick(3)], [1, 3]],
  ['a photo in front travels alone', [photo(1), photo(2), tick(3)], [1]],
  ['a photo further back waits, with what is behind it', [tick(1), photo(2), tick(3)], [1]],
  ['what an interrupted run left is sent again', [tick(1, { syncStatus: 'SYNCING' })], [1]],
  ['a later try waits for its time', [tick(1, { nextRetryAt: NOW + 10 * MINUTE }), tick(2)], [2]],
  [
    'a time from before the clock was put back counts as past',
    [tick(1, { nextRetryAt: NOW + 12 * MINUTE })],
    [1],
  ],
  [
    'one is given up after five tries, with what waits for it',
    [tick(1, { retryCount: 5 }), tick(2, {}, { dependsOn: [1] }), tick(3)],
    [3],
  ],
  [
    'unless somebody asks',
    [tick(1, { retryCount: 7 }), tick(2, {}, { dependsOn: [1] })],
    [1],
    { force: true },
  ],
  [
    'nothing follows a refused one',
    [tick(1, { syncStatus: 'CONFLICT' }), tick(2, {}, { dependsOn: [1] }), tick(3, {}, { dependsOn: [2] })],
    [],
  ],
  ['an unknown dependency waits for the server’s word', [tick(1, {}, { dependsOn: [99] })], []],
  ['which may have come', [tick(1, {}, { dependsOn: [99] })], [1], { appliedIds: new Set([testId('op99')]) }],
  ['or be taken for granted', [tick(1, {}, { dependsOn: [99] })], [1], { areMissingApplied: true }],
  [
    'a marker waits for the earlier write whose version it raises',
    [direction(1), marker(2), tick(3)],
    [1, 3],
  ],
  ['but not for a refused one', [direction(1, { syncStatus: 'REJECTED' }), marker(2)], [2]],
  ['nor for a later one', [marker(1), direction(2)], [1, 2]],
  [
    'what builds on another one waits for its answer, and holds up nobody else',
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
