import { expect, test } from 'vitest';
import { testCable, testId, testObject, testOperation, testPackage } from '../testing/workFixtures.ts';
import { findCableWork } from './findCableWork.ts';

const [closure, kvz, work] = [testId('M1'), testId('KVz 1'), testId('work')];
const ends = ['A', 'B'].map((side) => ({ id: testId(side), side, version: 0 }));
const stored = testPackage(
  [
    [
      testObject('M1', { kind: 'Muffe' }),
      { works: [{ id: work, connectionId: testId('VK 1'), prepared: false, version: 0 }] },
    ],
    [testObject('KVz 1'), {}],
  ],
  {
    cables: ['VK 1', 'VK 2'].map((name) =>
      testCable(name, {
        kvzId: kvz,
        muffeAId: closure,
        endpoints: [{ id: closure }, { id: kvz }],
        ends: name === 'VK 1' ? ends : [],
      }),
    ),
  },
);

test.each([
  ['CABLE_MARKER', 'CableEnd', testId('A'), { marker: 7 }, 'M1'],
  ['CABLE_MARKER', 'CableEnd', testId('B'), { marker: 7 }, 'KVz 1'],
  ['MUFFE_DIRECTION', 'MuffeCableWork', work, { prepared: true }, 'M1'],
  ['COMMENT', 'Muffe', closure, { text: 'Nass', workId: work }, 'M1'],
] as const)('%s on %s %s identifies its cable', (operationType, objectType, objectId, payload, place) => {
  const { wire } = testOperation(1, { operationType, objectType, objectId, payload });
  expect(findCableWork(wire, stored)).toEqual({
    name: 'VK 1 · Kabel 564b2031',
    place: { id: testId(place), name: place },
    objectIds: [closure, kvz],
    besideIds: [testId('VK 2')],
  });
  expect(findCableWork(wire, testPackage([]))).toBeUndefined();
});
