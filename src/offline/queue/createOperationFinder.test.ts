import { expect, test } from 'vitest';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { createOperationFinder } from './createOperationFinder.ts';

const tick = (sequence: number, cabinet: string) =>
  testOperation(sequence, {
    operationType: 'KVZ_CHECKLIST',
    objectType: 'Kvz',
    objectId: testId(cabinet),
    payload: { code: 'PIPES', completed: true },
  });

test('follows a queue that grows, changes in the middle and is asked for again', () => {
  const find = createOperationFinder();
  const [first, second, third] = [tick(1, 'a'), tick(2, 'b'), tick(3, 'a')];
  const short = [first, second];
  const long = [first, second, third];
  const delivered = { ...first, syncStatus: 'SYNCED' as const };

  const handedOut = find(short, testId('a'));
  expect(find(long, testId('a'))).toEqual([first, third]);
  expect(handedOut).toEqual([first]);
  expect(find([delivered, second, third], testId('a'))).toEqual([delivered, third]);
  expect(find(short, testId('a'))).toEqual([first]);
  expect(find(short, testId('c'))).toEqual([]);
});
