import { expect, it } from 'vitest';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { canSendFields, chooseEditInput, isRequired, readEditText } from './editFields.ts';
import { formatFieldValue } from './formatFieldValue.ts';

it.each<[name: string, kind: EntityKind, value: unknown, offers: string, input: object]>([
  ['number', 'Evs', 4, 'project', { type: 'number' }],
  ['number', 'Kvz', '4', 'project', { type: 'text', maxLength: 500 }],
  ['schachtId', 'Muffe', 'x', 'project', { type: 'reference', kind: 'Schacht' }],
  ['schachtId', 'Muffe', 'x', '', { type: 'text', maxLength: 36 }],
  // The server sends choices for this field to name ids in the history. They must not replace the search.
  ['schachtId', 'Muffe', 'x', 'project choices', { type: 'reference' }],
  ['cassetteId', 'SpliceAssignment', null, 'project', { type: 'reference', parentField: 'evsId' }],
  ['targetTubeId', 'SpliceAssignment', null, 'project', { isOfPlan: true, role: 'OUTGOING' }],
  ['physicalLabelInstalled', 'CableEnd', false, 'project', { type: 'flag' }],
  ['cassetteId', 'SpliceAssignment', null, 'choices', { type: 'offered' }],
  ['recordedColor', 'Microduct', null, 'project', { type: 'choice', hasStandard: true }],
  ['origin', 'CableConnection', 'POP', 'project', { type: 'choice', hasStandard: false }],
  ['markerIssue', 'CableEnd', null, 'project', { type: 'longText' }],
])(
  'the field %s of %s with the value %o (available: "%s") is edited in the input %o',
  (name, kind, value, offers, input) => {
    const hasProject = offers.includes('project');
    const hasChoices = offers.includes('choices');
    expect(chooseEditInput({ name, kind, value, hasProject, hasChoices })).toMatchObject(input);
  },
);

it('doesn’t require the address of a POP or the locality of a project', () => {
  expect(isRequired('address', 'Kvz')).toBe(true);
  expect(isRequired('address', 'Pop')).toBe(false);
  expect(isRequired('locality', 'Project')).toBe(false);
  expect([readEditText('locality', ''), readEditText('note', ''), readEditText('note', 'a')]).toEqual([
    '',
    null,
    'a',
  ]);
});

it.each([
  [{ latitude: 'invalid', number: '1' }, false],
  [{ number: 'invalid' }, true],
  [{ number: ' ' }, false],
  [{ latitude: null, number: '1', note: null }, true],
])('whether the values %o can be sent for a cabinet: %s', (values, expected) => {
  expect(canSendFields(values, 'Kvz')).toBe(expected);
});

it('formats any value as text', () => {
  expect([false, 0, undefined, null, '', { a: [1] }].map(formatFieldValue)).toEqual([
    'false',
    '0',
    '—',
    '—',
    '',
    '{"a":[1]}',
  ]);
});
