/*
 * Damages the tube numbers of HK 1 in a sound concept and checks whether renumbering restores them
 * or asks the user. numberTubes builds each draft from two lists, one for each end of the cable.
 * The first test carries the action out and compares the result with the undamaged concept; the
 * second only checks the action and expects exactly one message.
 */
import { expect, test } from 'vitest';
import type { EngineeringAction } from '../../../src/core/contracts/engineeringActions.ts';
import { modelOf } from '../modelOf.ts';
import { surveyOf } from '../Survey.ts';
import { changeCell } from '../samples/Concept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { checkAction, runAction } from './runAction.ts';

const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };
const action: EngineeringAction = {
  kind: 'FIX_CABLE_CAPACITY_OR_RENUMBER',
  mode: 'RENUMBER_TUBES',
  cableId: 'Cables-2',
  confirmOverwrite: true,
};
/**
 * The sound numbering. It stands for the end that a case leaves undamaged.
 */
const right = [1, 2, 3, 4, 5, 6, 7, 8];

/**
 * Returns an import in which both ends of HK 1 use the given tube numbers, row by row. HK 1 has eight tubes, and
 * both ends keep the last two in reserve.
 */
function numberTubes(atPop: readonly number[], atMuffe: readonly number[]) {
  // Index 0 is row 2 of the sheet. Each step passes on the concept that changeCell returns, so the
  // changes add up.
  const withPop = atPop.reduce(
    (concept, number, at) => changeCell(concept, 'EVSSpliceMap', at + 2, 'HkBd', number),
    soundConcept,
  );
  // Rows 2 to 7 name HK 1 as the incoming cable, whereas its reserves in rows 8 and 9 have their
  // number in OutgoingBd. For example, 55 at index 4 goes to IncomingHkBd in row 6.
  const concept = atMuffe.reduce(
    (own, number, at) => changeCell(own, 'SpliceMap', at + 2, at < 6 ? 'IncomingHkBd' : 'OutgoingBd', number),
    withPop,
  );
  return toImport(concept);
}

// With 60 and 80 at the POP, tubes 6 and 8 are free. The closure splices 6 and keeps 8 in reserve,
// so the spliced 60 becomes 6 and the reserve 80 becomes 8. The run 9 to 16 is as long as the
// cable has tubes, so each number becomes its position in the run: 9 becomes 1.
test.each<[string, atPop: readonly number[], atMuffe?: readonly number[]]>([
  ['one number is mistyped', [1, 2, 3, 40, 5, 6, 7, 8]],
  ['one number is mistyped as the one after the last', [1, 2, 9, 4, 5, 6, 7, 8]],
  ['one number is mistyped at the closure', right, [1, 2, 3, 4, 55, 6, 7, 8]],
  [
    'one number is mistyped in the same way at both ends',
    [1, 20, 3, 4, 5, 6, 7, 8],
    [1, 20, 3, 4, 5, 6, 7, 8],
  ],
  ['the closure shows which of two tubes is spliced', [1, 2, 3, 4, 5, 60, 7, 80]],
  ['all tubes are numbered on from another cable', [9, 10, 11, 12, 13, 14, 15, 16]],
])('corrects the tube numbers of a cable if %s', (_case, atPop, atMuffe = right) => {
  const draft = numberTubes(atPop, atMuffe);
  expect(checkAction(draft, action, 'de')).toMatchObject({ valid: true, validationErrors: [] });
  runAction(draft, change, action, 'de');
  // Taken only now, since runAction corrects the draft itself.
  const survey = surveyOf(draft, 'de');
  // Includes the rows of other cables, so a number written to the wrong row fails the test too.
  const corrected = [
    ...survey.rows('EVSSpliceMap').map((row) => row.text('HkBd')),
    ...survey.rows('SpliceMap').map((row) => `${row.text('IncomingHkBd')} ${row.text('OutgoingBd')}`),
  ];
  const sound = surveyOf(toImport(soundConcept), 'de');
  expect(corrected).toEqual([
    ...sound.rows('EVSSpliceMap').map((row) => row.text('HkBd')),
    ...sound.rows('SpliceMap').map((row) => `${row.text('IncomingHkBd')} ${row.text('OutgoingBd')}`),
  ]);
  expect(modelOf(draft, 'de').issues.filter(({ severity }) => severity === 'ERROR')).toEqual([]);
});

// In the last case, 9 can only mean tube 6 at the POP but only tube 5 at the closure. Each end
// alone would be clear, yet one wrong number with two meanings is left to the user, who is shown
// both places.
test.each<[string, atPop: readonly number[], atMuffe: readonly number[], asked: RegExp]>([
  [
    'two tubes are free',
    [1, 2, 30, 40, 5, 6, 7, 8],
    right,
    /^PoP-01: .* mit HK-Bd 30, 40 gemeint .* Frei: HK-Bd 3–4\./,
  ],
  // The planner skipped tube 3 while counting: the last row is a reserve, but the closure splices tube 3.
  [
    'a splice would be left without light',
    [1, 2, 4, 5, 6, 7, 8, 9],
    right,
    /^PoP-01: Frei ist nur HK-Bd 3\. .* mit HK-Bd 9 gemeint/,
  ],
  [
    'the ends of the cable disagree',
    [1, 2, 3, 4, 5, 9, 7, 8],
    [1, 2, 3, 4, 9, 6, 7, 8],
    /^PoP-01, S-101 · M1: .* mit HK-Bd 9 gemeint .* Frei: HK-Bd 5–6\./,
  ],
])('asks the user which tube is meant if %s', (_case, atPop, atMuffe, asked) => {
  const { valid, validationErrors } = checkAction(numberTubes(atPop, atMuffe), action, 'de');
  expect(valid).toBe(false);
  expect(validationErrors).toEqual([expect.stringMatching(asked)]);
});
