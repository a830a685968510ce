import { expect, it } from 'vitest';
import type { PlanningEvs } from '../../core/contracts/planning.ts';
import { chooseTrunkTubes, listTubePages, placeTubes } from './placeOnEvs.ts';
import { makeContext, makeContextCable, numbersTo, planId, trunkId } from './rangeFixtures.ts';

type Position = PlanningEvs['positions'][number];

const trunk = makeContextCable(trunkId, 'HK 1', numbersTo(60));

it.each([
  [trunk, '3, 30', [1, 2]],
  [trunk, '25, 26', [1, 2]],
  [{ ...trunk, tubes: trunk.tubes.filter(({ number }) => number > 10) }, '35', [1]],
  [{ ...trunk, tubes: trunk.tubes.toReversed() }, '60', [3]],
])('finds the pages of the tube list that contain the chosen tubes (%#)', (cable, range, pages) => {
  expect(listTubePages(chooseTrunkTubes(makeContext([[cable, 'INCOMING']]), trunkId, range))).toEqual(pages);
});

it.each([
  ['more tubes than an EVS can take', makeContext([[trunk, 'INCOMING']]), '1-7', 'EVS_POSITION_OCCUPIED'],
  [
    'a tube with 24 fibres',
    makeContext([[makeContextCable(trunkId, 'HK 1', [1], 24), 'INCOMING']]),
    '1',
    'INVALID_TUBE_MAPPING',
  ],
  [
    'an approved plan',
    makeContext([[trunk, 'INCOMING']], { status: 'APPROVED' }),
    '1',
    'INVALID_TUBE_MAPPING',
  ],
  [
    'a cable that the plan doesn’t contain',
    { ...makeContext([[trunk, 'INCOMING']]), roles: [] },
    '1',
    'INVALID_TUBE_MAPPING',
  ],
  ['a malformed range', makeContext([[trunk, 'INCOMING']]), '1-x', 'INVALID_RANGE'],
])('refuses to place tubes on an EVS because of %s', (_what, context, range, code) => {
  expect(() => chooseTrunkTubes(context, trunkId, range)).toThrow(code);
});

it('fills the free positions cassette by cassette', () => {
  const positions = [
    makePosition(2, 'B'),
    makePosition(1, 'B'),
    makePosition(1, 'A'),
    makePosition(2, 'A', 'UNKNOWN'),
  ];
  const places = placeTubes(trunk.tubes.slice(0, 3), { positions }).map(
    ({ tube, position }) => `${tube.number}: ${position.cassetteNumber}${position.code}`,
  );
  expect(places).toEqual(['1: 1A', '2: 1B', '3: 2B']);
  expect(() => placeTubes(trunk.tubes.slice(0, 4), { positions })).toThrow('EVS_POSITION_OCCUPIED');
});

function makePosition(cassetteNumber: number, code: 'A' | 'B', state: Position['state'] = 'FREE'): Position {
  return { id: planId, cassetteId: planId, cassetteNumber, code, cassetteRezizRange: [1, 12], state };
}
