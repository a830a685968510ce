import { expect, test } from 'vitest';
import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import type { CableLengthSave } from '../../editing/cables/cableLengthEntry.ts';
import { testId } from '../../offline/testing/workFixtures.ts';
import { lengthRequests } from './markerRequests.ts';

const direction = { id: testId('dir'), version: 7 };
const endA: PackageCableEnd = { id: testId('a'), side: 'A', version: 3, affectedWork: direction };
const endB: PackageCableEnd = { id: testId('b'), side: 'B', version: 5 };
const drum = testId('drum');

const save = (changed: Partial<CableLengthSave<PackageCableEnd>>): CableLengthSave<PackageCableEnd> => ({
  cable: {
    id: testId('cable'),
    directionLabel: '',
    cableName: '',
    rezizCount: null,
    cableDrumId: null,
    ends: [endA, endB],
  },
  endA,
  endB,
  markerA: 20,
  markerB: 120.5,
  cableDrumId: drum,
  endAChanged: false,
  endBChanged: false,
  drumChanged: false,
  ...changed,
});

test.each<[string, Partial<CableLengthSave<PackageCableEnd>>, [string, object][]]>([
  ['the marker at one end', { endBChanged: true }, [['b', { marker: 120.5 }]]],
  [
    'both markers with the label, but the drum only once',
    { endAChanged: true, endBChanged: true, drumChanged: true, labelInstalled: true },
    [
      ['a', { marker: 20, physicalLabelInstalled: true, cableDrumId: drum }],
      ['b', { marker: 120.5, physicalLabelInstalled: true }],
    ],
  ],
  [
    'the drum with the second end if only that has changed',
    { endBChanged: true, drumChanged: true },
    [['b', { marker: 120.5, cableDrumId: drum }]],
  ],
  [
    'the removal of a drum',
    { drumChanged: true, cableDrumId: null },
    [['a', { marker: 20, cableDrumId: null }]],
  ],
])('saves %s', (_, changed, expected) => {
  const requests = lengthRequests(save(changed));
  expect(requests.map(({ objectId, payload }) => [objectId, payload])).toEqual(
    expected.map(([name, payload]) => [testId(name), payload]),
  );
});

test('a marker increments the version of the direction to which its cable end belongs', () => {
  const [ofA, ofB] = lengthRequests(save({ endAChanged: true, endBChanged: true }));
  expect(ofA?.effects).toEqual([{ resource: `${direction.id}|MUFFE_DIRECTION`, baseVersion: 7, delta: 1 }]);
  expect(ofB?.effects).toEqual([]);
});
