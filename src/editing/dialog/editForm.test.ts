/*
 * Checks the pure functions behind the input of the edit dialog: the values a form begins with,
 * the problems that block sending and the changes that are sent. Most cases build a form with
 * `begin` and pass it through one or more functions, which return a new form and leave the old one
 * as it was. Nothing is rendered and no request is made.
 */
import { expect, it } from 'vitest';
import type { EditedRow } from '../../core/contracts/editing.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import {
  beginEdit,
  changeValue,
  chooseOutcome,
  listAddedDucts,
  listChanges,
  listProblems,
} from './editForm.ts';
import { technicalDefaults } from './technicalDefaults.ts';

/**
 * The same pending changes ask for a new revision if the plan is approved, but for a recheck if it
 * is a draft.
 */
const pending = { changes: { number: 2 }, before: { number: 1 } };

// Rows may hold numbers as text, so '7.50' is expected as 7.5 and an empty marker as null. An
// unreadable marker such as 'bei 120 m' stays as it is, so that the stored text isn't lost.
it.each<[kind: EntityKind, row: Partial<EditedRow>, expected: object | undefined]>([
  ['Kvz', {}, undefined],
  ['Project', {}, undefined],
  ['SplicePlan', { status: 'APPROVED', pendingChanges: pending }, { revision: true }],
  ['SplicePlan', { status: 'DRAFT', pendingChanges: pending }, { recheckPending: true }],
  ['SplicePlan', { status: 'DRAFT' }, undefined],
  ['SpliceAssignment', { popId: 'p' }, { evsId: null, positionId: null }],
  ['SpliceAssignment', { muffeId: 'm' }, { targetTubeId: null }],
  ['CableConnection', { type: 'MUFFE_TO_KVZ', kvzId: 'k' }, { kvzId: 'k' }],
  ['CableEnd', { marker: '120.5' }, { marker: 120.5 }],
  ['CableEnd', { marker: null }, { marker: null }],
  ['CableEnd', { marker: '' }, { marker: null }],
  ['CableEnd', { marker: 'bei 120 m' }, { marker: 'bei 120 m' }],
  ['MicroductBundle', { ductCount: '12', diameter: '7.50' }, { ductCount: 12, diameter: 7.5 }],
  ['Evs', { number: '70', note: '70' }, { number: 70, note: '70' }],
])('returns the values on which other work depends for a %s with %o', (kind, row, expected) => {
  const values = technicalDefaults(kind, { version: 1, ...row });
  if (expected) expect(values).toMatchObject(expected);
  else expect(values).toBeUndefined();
});

// Markings start at duct 13, where the colours begin to repeat: from 3 to 13 ducts, only duct 13
// needs one. A count of 5000 is capped at 128, which leaves 128 − 12 = 116 ducts. A cleared count
// asks for none.
it.each([
  [12, 14, [13, 14]],
  [14, 15, [15]],
  [14, 12, []],
  [3, 10, []],
  [3, 13, [13]],
  [12, 5000, { length: 116 }],
  [12, null, []],
])(
  'when a bundle of %s ducts is changed to %s ducts, asks for the markings of %o',
  (standing, ductCount, expected) => {
    // The standing count ends up in `first`, which `changeValue` doesn't touch, so
    // `listAddedDucts` can compare both counts.
    const form = begin('MicroductBundle', { ductCount: standing });
    const ducts = listAddedDucts(changeValue(form, 'ductCount', ductCount)).map(({ duct }) => duct);
    expect(ducts).toMatchObject(expected);
  },
);

it('requires a colour and a unique identifier for each added duct', () => {
  // Without a reason, a technical edit would report a further problem in each case.
  const form = { ...begin('MicroductBundle', { ductCount: 12, diameter: 7 }), reason: 'Nachgelegt' };
  // Duct 13 is already marked RED with A, so duct 14 alone decides the result. ' A ' is refused
  // because spaces don't make an identifier different.
  const mark = (color: 'RED' | '', identifier: string) =>
    listProblems({
      ...changeValue(form, 'ductCount', 14),
      markings: { 13: { color: 'RED', identifier: 'A' }, 14: { color, identifier } },
    });
  const unmarked = [{ text: 'errors.EXPLICIT_DUCT_MARKINGS_REQUIRED' }];
  expect([mark('RED', 'B'), mark('', 'B'), mark('RED', ' A '), mark('RED', '')]).toEqual([
    [],
    unmarked,
    unmarked,
    unmarked,
  ]);
});

// 100 isn't a multiple of 12, and 96 without a second number is only half of the pair. Two empty
// values are accepted.
it.each([
  ['Schacht', { latitude: 52.5, longitude: null }, ['latitude', 'longitude']],
  ['Schacht', { latitude: null, longitude: null }, undefined],
  ['CableConnection', { rezizCount: 100, fibersPerTube: 12 }, ['rezizCount', 'fibersPerTube']],
  ['CableConnection', { rezizCount: 96, fibersPerTube: null }, ['rezizCount', 'fibersPerTube']],
  ['CableConnection', { rezizCount: null, fibersPerTube: null }, undefined],
] as const)('names the fields of a %s that contradict each other in %o', (kind, values, fields) => {
  // Replacing only `values` leaves `first` as it began, so a field counts as changed.
  // `listProblems` ignores a broken rule if none of its fields has changed.
  const form = { ...begin(kind, {}), values, reason: 'Aufmaß' };
  expect(listProblems(form).map((problem) => problem.fields)).toEqual(fields ? [fields] : []);
});

it('allows a single outcome for a proposal, which can be cleared again', () => {
  const form = begin('SpliceProposal', { evsNumber: 1 });
  const dismissed = chooseOutcome(chooseOutcome(form, 'resolve', true), 'dismiss', true);
  expect(listChanges(dismissed)).toMatchObject({ dismiss: true, evsNumber: 1 });
  expect(listChanges(dismissed)).not.toHaveProperty('resolve');
  // Clearing removes the key instead of setting it to false, so the values are those of the start
  // again.
  expect(listChanges(chooseOutcome(dismissed, 'dismiss', false))).toEqual(form.values);
});

it('clears the fields that belonged to the previous EVS or cassette', () => {
  const row = { popId: 'p', evsId: 'e', cassetteId: 'c', positionId: 'o' };
  // `changeValue` clears only fields that the form already holds, so the row has to contain all of
  // them.
  const form = begin('SpliceAssignment', row);
  expect(changeValue(form, 'evsId', 'f').values).toMatchObject({
    evsId: 'f',
    cassetteId: null,
    positionId: null,
  });
  expect(changeValue(form, 'cassetteId', 'd').values).toMatchObject({ cassetteId: 'd', positionId: null });
});

/**
 * Begins a technical edit, whose values come from `technicalDefaults`. The list of fields can be
 * empty because only a metadata edit reads it.
 */
function begin(kind: EntityKind, row: object) {
  return beginEdit(kind, 'technical', { version: 1, ...row }, []);
}
