import { expect, test } from 'vitest';
import { testCable, testId, testObject, testPackage } from '../../offline/testing/workFixtures.ts';
import { findOpenWork } from './findOpenWork.ts';

const [near, far, elsewhere] = ['near', 'far', 'elsewhere'].map(testId);
const stored = testPackage(
  ['near', 'far', 'elsewhere'].map((name) => [testObject(name), {}]),
  {
    cables: [
      testCable('loop', { kvzId: near, endpoints: [{ id: testId('near') }, { id: testId('far') }] }),
      testCable('older', { kvzId: far }),
    ],
  },
);

test.each([
  ['loop', undefined, near],
  ['loop', far, far],
  ['loop', elsewhere, near],
  ['older', undefined, far],
])('the cable %s, requested at the object %s, opens at the object %s', (cable, objectId, place) => {
  expect(findOpenWork(stored, { cableId: testId(cable), objectId })).toMatchObject({
    object: { id: place },
    cable: { label: cable },
  });
});
