/*
 * Checks what is derived from a closure's workspace and the unsaved choices: which cable to open,
 * how many tubes are spliced, which pairs to send and which trunk cable to suggest. The tests
 * share one workspace with a trunk cable, a cable to a cabinet and a cable to another closure,
 * along with one saved splice and one saved reserve.
 */
import { expect, test } from 'vitest';
import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { makeEnd } from '../../editing/editingFixtures.ts';
import { findFaultyPairs } from './findFaultyPairs.ts';
import { indexTubes } from './indexWorkspace.ts';
import { findUsualTrunk } from './muffeMapping.ts';
import type { MuffeChoices } from './muffePlanDraft.ts';
import {
  listConnected,
  listPairs,
  listRemainingTubes,
  listTrunks,
  measureFeeders,
  openFarPoint,
  openFeeder,
} from './muffePlanState.ts';
import { makePlanningCable, makeSplice, makeTubes, muffeId, tubeId } from './planningFixtures.ts';

const kvzId = 'aaaaaaaa-0000-4000-8000-000000000007';
const otherMuffeId = 'bbbbbbbb-0000-4000-8000-000000000002';
const endAtMuffe = (id: string) => makeEnd({ endpoint: { id, type: 'MUFFE', label: 'M', address: '' } });

const trunk = makePlanningCable(1);
/**
 * The cabinet uses three of the four tubes, so tube 3 doesn't count towards the total but can
 * still remain free.
 */
const toKvz = makePlanningCable(2, { kvzId, kvzActiveGroups: [1, 2, 4] });
/**
 * The closure itself is the first end, so `openFeeder` has to skip it to find the far one.
 */
const transit = makePlanningCable(3, { ends: [endAtMuffe(muffeId), endAtMuffe(otherMuffeId)] });
const cables = [trunk, toKvz, transit];
const workspace: MuffeWorkspace = {
  owner: { designation: 'M', schacht: { number: 'S1', address: '' } },
  cables,
  tubes: [...makeTubes(trunk, 6), ...makeTubes(toKvz, 4), ...makeTubes(transit, 2)],
  assignments: [makeSplice([trunk, 1], [toKvz, 1])],
  reserves: [{ tubeId: tubeId(trunk, 6) }],
  plan: null,
  validation: null,
};
const tubes = indexTubes(workspace);
/**
 * The pair of tube 2 is complete. That of tube 4 has a trunk cable, but no tube yet.
 */
const choices = {
  mapping: {
    [tubeId(toKvz, 2)]: { cable: trunk.id, group: '3' },
    [tubeId(toKvz, 4)]: { cable: trunk.id, group: '' },
  },
  reserves: [],
};

test.each([
  ['a cabinet', 'kvz', kvzId, toKvz],
  ['another closure', 'muffen', otherMuffeId, transit],
] as const)('opens the only cable to %s directly', (_name, targetKind, farPoint, feeder) => {
  const place = { targetKind, farPoint, feeder: feeder.id };
  expect(openFarPoint(cables, muffeId, { targetKind, farPoint })).toEqual(place);
  expect(openFeeder(feeder, muffeId)).toEqual(place);
});

test('opens no cable if several lead to a cabinet, or if a closure is selected as its own destination', () => {
  const second = makePlanningCable(4, { kvzId });
  const toCabinet = { targetKind: 'kvz', farPoint: kvzId } as const;
  expect(openFarPoint([...cables, second], muffeId, toCabinet)).toEqual({ ...toCabinet, feeder: '' });
  // The transit cable also has an end at this closure, so without the check of the owner it would
  // be opened as the only match.
  const toItself = { targetKind: 'muffen', farPoint: muffeId } as const;
  expect(openFarPoint(cables, muffeId, toItself)).toMatchObject({ farPoint: '', feeder: '' });
});

test('counts and sends a pair only once both of its tubes are selected', () => {
  const faults = findFaultyPairs(choices.mapping, { workspace, tubes, reserved: new Set() });
  const measure = (choice: Pick<MuffeChoices, 'mapping'>, shown?: PlanningCable) =>
    measureFeeders(cables, shown, listConnected(workspace, choice, faults), tubes);
  // Tube 1 is saved and tube 2 selected, while tube 4 is left out as faulty: 2 of 3. The trunk and
  // transit cables are missing because they lead to no cabinet, have no connected tube and aren't
  // shown.
  expect(measure(choices)).toEqual([{ feeder: toKvz, done: 2, total: 3 }]);
  // The transit cable now appears with 0 done because it is shown. Both of its tubes count, as no
  // cabinet limits them.
  expect(measure({ mapping: {} }, transit)).toEqual([
    { feeder: toKvz, done: 1, total: 3 },
    { feeder: transit, done: 0, total: 2 },
  ]);
  expect(listPairs(choices, tubes)).toEqual([
    { sourceTubeId: tubeId(trunk, 3), targetTubeId: tubeId(toKvz, 2) },
  ]);
  expect(listTrunks(cables, toKvz)).toEqual([trunk, transit]);
  // The trunk loses tube 1 to the saved splice, 3 to the selected one and 6 to the reserve. Tube 4
  // of the feeder is taken as well, even though its trunk tube is still open.
  expect(listRemainingTubes(workspace, choices, tubes).map(({ id }) => id)).toEqual([
    ...[2, 4, 5].map((number) => tubeId(trunk, number)),
    tubeId(toKvz, 3),
    ...[1, 2].map((number) => tubeId(transit, number)),
  ]);
});

test('suggests the trunk cable of the last pair for the next feeder', () => {
  const trunks = [trunk, transit];
  // A selected pair takes precedence over the saved one, whose trunk cable is used if the mapping
  // is empty. With neither, only a single trunk cable is suggested.
  const toSecond = { [tubeId(toKvz, 2)]: { cable: transit.id, group: '1' } };
  expect(findUsualTrunk(trunks, workspace, toSecond)).toBe(transit.id);
  expect(findUsualTrunk(trunks, workspace, {})).toBe(trunk.id);
  expect(findUsualTrunk(trunks, { assignments: [] }, {})).toBe('');
  expect(findUsualTrunk([transit], { assignments: [] }, {})).toBe(transit.id);
});
