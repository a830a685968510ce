import { expect, test } from 'vitest';
import type { MuffeWorkspace } from '../core/contracts/networkPlanning.ts';
import { listUnsavedChoices } from './listUnsavedChoices.ts';
import { startPopDraft } from './pop/popDraft.ts';
import { startMuffeDraft } from './splices/muffePlanDraft.ts';
import { makePlanningCable, makeSplice, makeTubes, muffeId, tubeId } from './splices/planningFixtures.ts';

const trunk = makePlanningCable(1);
const feeder = makePlanningCable(2, { kvzId: 'kvz' });
const hk = (number: number) => tubeId(trunk, number);
const bd = (number: number) => tubeId(feeder, number);

const workspace: MuffeWorkspace = {
  owner: { designation: 'M1', schacht: { number: 'S1', address: 'Ring 1' } },
  cables: [trunk, feeder],
  tubes: [...makeTubes(trunk), ...makeTubes(feeder)],
  assignments: [makeSplice([trunk, 1], [feeder, 1])],
  reserves: [{ tubeId: hk(7) }],
  plan: null,
  validation: null,
};

test('lists the pairs, reserves and selected tubes that the plan of a closure lacks', () => {
  const onto = (number: number) => ({ cable: trunk.id, group: String(number) });
  const choices = {
    ...startMuffeDraft(muffeId),
    mapping: { [bd(1)]: onto(1), [bd(2)]: onto(3) },
    reserves: [hk(7), hk(8)],
  };
  const ticks = { ownerId: muffeId, selected: new Set([hk(1), hk(5), hk(7), 'tube of a removed cable']) };
  expect(listUnsavedChoices([choices, ticks], muffeId, workspace)).toEqual([
    'K1 · HK-Bd 3 → K2 · Bd 2',
    'K1 · HK-Bd 8 → Reserve',
    'K1 · HK-Bd 5',
  ]);
});

test('lists the tubes that the user has selected or placed at a POP but the plan lacks', () => {
  const at = (number: number, cassetteNumber: number) => ({
    ...{ sourceTubeId: hk(number), group: number },
    ...{ evsNumber: 2, cassetteNumber, code: 'A' as const },
  });
  const items = [at(1, 1), at(2, 2)];
  const position = { evs: { number: 2 }, cassette: { number: 1 }, position: { code: 'A' as const } };
  const assignments = workspace.assignments.map((splice) => ({ ...splice, ...position }));
  const draft = {
    ...{ ...startPopDraft('pop'), planVersion: 1, active: [hk(1), hk(2)] },
    ...{ preview: { items, reserveTubeIds: [] }, sent: items },
  };
  const ticks = { ...startPopDraft('pop'), planVersion: 1, active: [hk(1), hk(3)] };
  expect(listUnsavedChoices([draft, ticks], 'pop', { ...workspace, assignments })).toEqual([
    'K1 · HK-Bd 2 → EVS 2 / 2 / A',
    'K1 · HK-Bd 3',
  ]);
});
