import { describe, expect, it } from 'vitest';
import type { FieldValues } from '../../core/contracts/editing.ts';
import { IMPORT_ENTRY_KINDS, type ImportEntryKind } from '../../core/contracts/enumerations.ts';
import { canSendEntry, changeField, chooseEntryInput, listEntryFields, nameEntry } from './entryFields.ts';

const id = (digit: number) => `00000000-0000-4000-8000-00000000000${digit}`;

describe('changeField', () => {
  it.each<[ImportEntryKind, FieldValues, string, unknown, FieldValues]>([
    ['Kvz', { number: '301' }, 'number', '', {}],
    ['Evs', { number: 70, note: 'x' }, 'number', null, { note: 'x' }],
    ['CableConnection', {}, 'lengthMarkA', 0, { lengthMarkA: 0 }],
    [
      'Kvz',
      { number: '301', latitude: '52.50' },
      'address',
      'Weg 1',
      { number: '301', address: 'Weg 1', latitude: 52.5 },
    ],
    [
      'SpliceAssignment',
      { evsId: 1, cassetteId: 2, positionId: 3, muffeId: 4 },
      'evsId',
      5,
      { muffeId: 4, evsId: 5 },
    ],
    [
      'SpliceAssignment',
      { evsId: 1, cassetteId: 2, positionId: 3 },
      'cassetteId',
      5,
      { evsId: 1, cassetteId: 5 },
    ],
    ['CableConnection', { endAType: 'KVZ', endAId: 1 }, 'endAType', 'POP', { endAType: 'POP' }],
  ])('updates a %s with the fields %o when %s is set to %o', (kind, fields, name, value, expected) => {
    expect(changeField(kind, fields, name, value)).toEqual(expected);
  });

  it('returns the fields in a fixed order, whichever was typed first', () => {
    const typed = changeField('Kvz', changeField('Kvz', {}, 'address', 'Weg 1'), 'number', '301');
    expect(Object.keys(typed)).toEqual(['number', 'address']);
  });
});

it.each<[ImportEntryKind, FieldValues, boolean]>([
  ['Kvz', { number: '301a' }, true],
  ['Evs', { number: '301' }, false],
  ['Microduct', { diameter: 'invalid' }, false],
  ['SpliceAssignment', { evsId: id(1), cassetteNumber: 4 }, false],
])('a %s with the fields %o can be sent: %s', (kind, fields, expected) => {
  expect(canSendEntry(kind, fields)).toBe(expected);
});

it('only chooses inputs that produce valid values for their fields', () => {
  const refused = IMPORT_ENTRY_KINDS.flatMap((kind) =>
    listEntryFields(kind)
      .filter((name) => {
        const input = chooseEntryInput(kind, name, { endAType: 'POP', endBType: 'KVZ' });
        return !canSendEntry(kind, { [name]: exampleOf(input) });
      })
      .map((name) => `${kind}.${name}`),
  );
  expect(refused).toEqual([]);
});

function exampleOf(input: ReturnType<typeof chooseEntryInput>): unknown {
  switch (input?.type) {
    case 'reference':
      return id(1);
    case 'choice':
      return input.options[0];
    case 'number':
      return input.limits.min;
    case 'text':
      return 'x'.repeat(input.maxLength);
    default:
      return 'x'.repeat(4000);
  }
}

it.each([
  [{ number: 70 }, '70'],
  [{ cableDesignation: 'VK 9', note: 'x' }, 'VK 9'],
  [{ designation: `INTERNAL-${id(1)}` }, '00000000…0002'],
  [{}, '00000000…0002'],
])('returns a name for an entry with the fields %o', (fields, expected) => {
  expect(nameEntry({ id: id(2), fields })).toBe(expected);
});
