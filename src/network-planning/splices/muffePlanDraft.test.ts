/*
 * Checks how the unsaved draft of a closure changes: when the workspace is refetched, when choices
 * are added or undone, after a save, and on rebasing. The tests share one trunk cable with 12
 * tubes and one feeder with 4. Drafts start at plan version 3 unless a test overrides it, which
 * shows whether a function keeps that version, clears it or takes the one of the plan passed in.
 */
import { describe, expect, test } from 'vitest';
import { versionToSend } from '../versionToSend.ts';
import { indexTubes } from './indexWorkspace.ts';
import {
  changeChoices,
  type MuffePlanDraft,
  rebaseDraft,
  reconcileDraft,
  removeSaved,
  startMuffeDraft,
} from './muffePlanDraft.ts';
import { makePlanningCable, makeSplice, makeTubes, muffeId, tubeId } from './planningFixtures.ts';

const trunk = makePlanningCable(1);
const feeder = makePlanningCable(2);
const tubes = indexTubes({ tubes: [...makeTubes(trunk, 12), ...makeTubes(feeder, 4)] });
const bd = (number: number) => tubeId(feeder, number);
const hk = (number: number) => tubeId(trunk, number);
/**
 * The mapping holds the tube number as text, so `onto(5)` has the group '5', which `findTrunkTube`
 * turns back into a number for its lookup.
 */
const onto = (group: number) => ({ cable: trunk.id, group: String(group) });

function makeDraft(fields: Partial<MuffePlanDraft>): MuffePlanDraft {
  return { ...startMuffeDraft(muffeId), planVersion: 3, ...fields };
}

function makePlan(version: number) {
  return { id: 'plan', version, status: 'DRAFT', replacesPlanId: null, technicalChangeId: null } as const;
}

describe('the draft of a closure after the workspace was refetched', () => {
  const chosen = makeDraft({
    mapping: { [bd(1)]: onto(5), [bd(2)]: onto(6) },
    reserves: [hk(8), hk(9)],
  });
  const nothing = { assignments: [], reserves: [] };

  // Each row has the refetched workspace, then the numbers of the feeder's tubes whose pair
  // remains, then those of the trunk tubes that remain in reserve.
  test.each([
    [
      'drops a pair that is already saved',
      { assignments: [makeSplice([trunk, 5], [feeder, 1])], reserves: [] },
      [2],
      [8, 9],
    ],
    [
      'keeps a pair whose HK-Bd has been spliced to another Bd',
      { assignments: [makeSplice([trunk, 5], [feeder, 3])], reserves: [] },
      [1, 2],
      [8, 9],
    ],
    [
      'keeps a pair whose Bd has been spliced to another HK-Bd',
      { assignments: [makeSplice([trunk, 7], [feeder, 1])], reserves: [] },
      [1, 2],
      [8, 9],
    ],
    [
      'drops a reserve that is already saved',
      { assignments: [], reserves: [{ tubeId: hk(8) }] },
      [1, 2],
      [9],
    ],
    [
      'drops a reserve whose tube has been spliced in the meantime',
      { assignments: [makeSplice([trunk, 9], [feeder, 4])], reserves: [] },
      [1, 2],
      [8],
    ],
  ])('%s', (_name, workspace, feederTubes, reserves) => {
    // A pair only goes if the same two tubes are spliced. Feeder tube 1 is mapped to trunk tube 5,
    // so a saved 5 to 1 drops it, while 5 to 3 or 7 to 1 leaves the conflicting choice in the
    // draft.
    const reconciled = reconcileDraft(chosen, workspace, tubes);
    expect(Object.keys(reconciled.mapping)).toEqual(feederTubes.map(bd));
    expect(reconciled.reserves).toEqual(reserves.map(hk));
    expect(reconciled.planVersion).toBe(3);
  });

  test('stays the same object if nothing changes, and follows the version of the plan once it is empty', () => {
    // `toBe` compares identity: two pairs and two reserves remain, so the count is still 4 and the
    // draft itself comes back.
    expect(reconcileDraft(chosen, nothing, tubes)).toBe(chosen);
    const last = makeDraft({ reserves: [hk(8)] });
    const reconciled = reconcileDraft(last, { assignments: [], reserves: [{ tubeId: hk(8) }] }, tubes);
    // The only reserve is saved, which clears version 3, so the plan's version 4 is sent.
    expect(versionToSend(reconciled, { plan: makePlan(4) })).toBe(4);
  });
});

test('removes tubes from the selected reserves once they are selected for a splice', () => {
  const reserving = makeDraft({ reserves: [hk(5), hk(6), bd(1)] });
  // `freed` names both tubes of the pair, so both leave the reserves although the change only
  // passes a mapping.
  const mapping = { [bd(1)]: { ...onto(5), freed: [hk(5), bd(1)] } };
  expect(changeChoices(reserving, { mapping }, { plan: makePlan(3) }).reserves).toEqual([hk(6)]);
});

test('removes only the saved choices after a save', () => {
  const sent = makeDraft({ mapping: { [bd(1)]: onto(5), [bd(2)]: onto(6) }, reserves: [hk(8)] });
  // During the save, feeder tube 2 moves from trunk tube 6 to 7, and a pair for tube 3 and a
  // reserve are added.
  const now = {
    ...sent,
    mapping: { ...sent.mapping, [bd(2)]: onto(7), [bd(3)]: onto(9) },
    reserves: [hk(8), hk(10)],
  };
  // Tube 2 stays because its group '7' differs from the '6' that was sent. Comparing only the
  // feeder's tube would lose the later choice.
  expect(removeSaved(now, sent)).toMatchObject({
    mapping: { [bd(2)]: onto(7), [bd(3)]: onto(9) },
    reserves: [hk(10)],
    planVersion: 3,
  });
});

test('keeps the plan version of the first choice until the choices are rebased or undone', () => {
  // Undefined means that no version is fixed yet, unlike null, which is fixed when the first
  // choice is made before a plan exists.
  const none = makeDraft({ planVersion: undefined });
  expect(versionToSend(none, { plan: null })).toBeNull();
  const first = changeChoices(none, { reserves: [hk(1)] }, { plan: makePlan(4) });
  const second = changeChoices(first, { reserves: [hk(1), hk(2)] }, { plan: makePlan(5) });
  // The first choice fixed version 4, so the second one doesn't move it to 5.
  expect(versionToSend(second, { plan: makePlan(5) })).toBe(4);
  expect(versionToSend(rebaseDraft(second, { plan: makePlan(5) }), { plan: makePlan(6) })).toBe(5);
  const takenBack = changeChoices(second, { reserves: [] }, { plan: makePlan(5) });
  expect(versionToSend(takenBack, { plan: makePlan(6) })).toBe(6);

  // The null stays fixed, so a plan that appears later isn't picked up.
  const beforeAnyPlan = changeChoices(none, { reserves: [hk(1)] }, { plan: null });
  expect(versionToSend(beforeAnyPlan, { plan: makePlan(1) })).toBeNull();
});
