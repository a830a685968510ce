import { expect, test } from 'vitest';
import { findFaultyPairs } from './findFaultyPairs.ts';
import { indexTubes } from './indexWorkspace.ts';
import { makePlanningCable, makeSplice, makeTubes, muffeId, tubeId } from './planningFixtures.ts';

const trunk = makePlanningCable(1);
const toKvz = makePlanningCable(2, { kvzId: muffeId, kvzActiveGroups: [1, 2, 3] });
const toMuffe = makePlanningCable(3);
const thin = makePlanningCable(4, { fibersPerTube: 8 });
const cables = [trunk, toKvz, toMuffe, thin];
const context = {
  workspace: { cables, assignments: [makeSplice([trunk, 1], [toKvz, 1])] },
  tubes: indexTubes({ tubes: cables.flatMap((cable) => makeTubes(cable)) }),
  reserved: new Set([tubeId(trunk, 2), tubeId(toMuffe, 2)]),
};
const taken = 'planningFlow.rowTaken';
const wrong = 'planningFlow.errors.INVALID_TUBE_MAPPING';

test.each([
  ['a free pair', toKvz, 2, '3', undefined],
  ['a free pair in a cable to another closure', toMuffe, 8, '3', undefined],
  ['a spliced HK-Bd', toKvz, 2, '1', taken],
  ['a reserved HK-Bd', toKvz, 2, '2', taken],
  ['a spliced Bd', toKvz, 1, '3', 'planningFlow.errors.TUBE_ALREADY_ALLOCATED'],
  ['a reserved Bd', toMuffe, 2, '3', 'planningFlow.errors.TUBE_ALREADY_ALLOCATED'],
  ['a Bd that its cabinet no longer uses', toKvz, 4, '3', 'planningFlow.errors.KVZ_GROUP_RESERVED'],
  ['an HK-Bd that the trunk cable lacks', toKvz, 2, '9', wrong],
  ['a pair without an HK-Bd', toKvz, 2, '', wrong],
  ['tubes with different numbers of fibres', thin, 2, '3', wrong],
  ['a Bd whose cable no longer exists', makePlanningCable(5), 2, '3', wrong],
])('finds whether a pair can be saved: %s', (_name, feeder, number, group, fault) => {
  const feederTubeId = tubeId(feeder, number);
  const faults = findFaultyPairs({ [feederTubeId]: { cable: trunk.id, group } }, context);
  expect(faults.get(feederTubeId)).toBe(fault);
});

test('gives an HK-Bd only to the first of two valid pairs, and never to a faulty pair', () => {
  const choice = { cable: trunk.id, group: '5' };
  const [inactive, first, second] = [tubeId(toKvz, 7), tubeId(toKvz, 2), tubeId(toMuffe, 1)];
  const faults = findFaultyPairs({ [inactive]: choice, [first]: choice, [second]: choice }, context);
  expect([...faults]).toEqual([
    [inactive, 'planningFlow.errors.KVZ_GROUP_RESERVED'],
    [second, taken],
  ]);
});
