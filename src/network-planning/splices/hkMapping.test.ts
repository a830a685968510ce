import { expect, test } from 'vitest';
import { listOpenFeederTubes, listTrunkTubes, proposePairs, swapFeederTube } from './hkMapping.ts';
import { indexTubes } from './indexWorkspace.ts';
import { makePlanningCable, makeSplice, makeTubes, muffeId, tubeId } from './planningFixtures.ts';

const trunk = makePlanningCable(1);
const feeder = makePlanningCable(2, { kvzId: muffeId, kvzActiveGroups: [1, 2, 3, 4, 6, 7] });
const other = makePlanningCable(3);
const occupancy = {
  workspace: { assignments: [makeSplice([trunk, 1], [other, 8])] },
  tubes: indexTubes({ tubes: [trunk, feeder, other].flatMap((cable) => makeTubes(cable)) }),
  reserved: new Set([tubeId(trunk, 3), tubeId(feeder, 6)]),
  mapping: { [tubeId(feeder, 2)]: { cable: trunk.id, group: '4' } },
};

test('shows which tubes of a trunk cable can be taken, including those in reserve, and where the others lead', () => {
  const shown = listTrunkTubes(trunk, occupancy).map(({ state, canBeTaken, leadsTo }) => {
    return [state, canBeTaken, leadsTo?.id];
  });
  expect(shown).toEqual([
    ['assigned', false, tubeId(other, 8)],
    ['free', true, undefined],
    ['reserve', true, undefined],
    ['assigned', false, tubeId(feeder, 2)],
    ...Array(4).fill(['free', true, undefined]),
  ]);
});

test.each([
  ['missing tubes', trunk, 7],
  ['tubes of eight fibres', { ...trunk, fibersPerTube: 8 }, 8],
  ['an unknown number of fibres', { ...trunk, rezizCount: null }, 8],
])('offers no tube of a trunk cable with %s', (_name, cable, count) => {
  const tubes = indexTubes({ tubes: makeTubes(cable, count) });
  const shown = listTrunkTubes(cable, { ...occupancy, tubes });
  expect(new Set(shown.map(({ state }) => state))).toEqual(new Set(['assigned', 'reserve', 'unknown']));
  expect(shown.some(({ canBeTaken }) => canBeTaken)).toBe(false);
});

test('pairs tubes in the order of their cables, and swaps two of them on request', () => {
  const { free, inReserve } = listOpenFeederTubes(feeder, occupancy);
  expect(inReserve.map(({ number }) => number)).toEqual([6]);
  expect(free.map(({ number }) => number)).toEqual([1, 3, 4, 7]);
  const proposal = proposePairs(makeTubes(trunk).slice(4, 7), free);
  const feederTubes = [1, 3, 4].map((number) => tubeId(feeder, number));
  expect([...proposal.values()]).toEqual(feederTubes);
  const swapped = swapFeederTube(proposal, tubeId(trunk, 5), tubeId(feeder, 4));
  expect([...swapped.values()]).toEqual(feederTubes.toReversed());
  const moved = swapFeederTube(proposal, tubeId(trunk, 5), tubeId(feeder, 7));
  expect([...moved.values()]).toEqual([tubeId(feeder, 7), ...feederTubes.slice(1)]);
});
