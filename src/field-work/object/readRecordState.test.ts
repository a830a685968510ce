import { expect, test } from 'vitest';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { findLatestIn } from '../../offline/queue/findLatestIn.ts';
import { testId, testOperation } from '../../offline/testing/workFixtures.ts';
import { readRecordState } from './readRecordState.ts';

const count = (sequence: number, state: Partial<QueuedOperation> = {}) =>
  testOperation(
    sequence,
    {
      operationType: 'KVZ_CASSETTES',
      objectType: 'Kvz',
      objectId: testId('kvz'),
      payload: { installed: sequence },
    },
    state,
  );
const refused = count(1, { syncStatus: 'REJECTED', lastError: 'VALIDATION_ERROR' });
const waiting = count(2);
const discarded = { ...refused, lastError: 'OFFLINE_CANCELLED' };

test.each([
  ['nothing recorded', [], [], { isPending: false }],
  ['pending', [waiting], [waiting], { isPending: true }],
  ['refused', [refused], [], { isPending: false, refusal: 'REJECTED' }],
  ['depends on a refused entry', [refused, waiting], [], { isPending: false, refusal: 'CONFLICT' }],
  ['discarded', [discarded], [], { isPending: false }],
])('returns the delivery state of a record’s last entry: %s', (_, queue, shown, state) => {
  const latest = findLatestIn(shown);
  const recorded = findLatestIn(queue);
  expect(readRecordState({ latest, recorded }, 'KVZ_CASSETTES', testId('kvz'))).toEqual(state);
});
