/*
 * Checks how stored values are worded for users, here in German, and which fields count as changed
 * between two states of a record.
 */
import { expect, it } from 'vitest';
import { listDifferences, nameFieldValue } from './nameFieldValue.ts';

const known = 'aaaaaaaa-0000-4000-8000-000000000001';
const picked = 'aaaaaaaa-0000-4000-8000-000000000002';
const unknown = 'aaaaaaaa-0000-4000-8000-000000000003';
/**
 * `picked` is in both sources, which shows that a label from the form precedes the offered
 * choices. `unknown` is in neither and appears shortened. The row's BLUE is used where no colour
 * was recorded.
 */
const names = {
  row: { version: 1, color: 'BLUE' },
  choices: {
    schachtId: [
      { id: known, label: 'S 1' },
      { id: picked, label: 'S 2' },
    ],
  },
  labels: { [picked]: 'S 2 · Am Anger' },
  locale: 'de-DE',
};

it.each([
  ['schachtId', known, 'S 1'],
  ['schachtId', picked, 'S 2 · Am Anger'],
  ['schachtId', unknown, 'aaaaaaaa…0003'],
  ['recordedColor', null, 'Blau'],
  ['recordedColor', 'RED', 'Rot'],
  ['latitude', 52.50123, '52,50123'],
  ['latitude', '52.501230', '52,50123'],
  ['physicalLabelInstalled', false, 'Nein'],
  ['origin', 'UNKNOWN', 'Unbekannt'],
  // Only the codes of certain fields are translated, since a cabinet can be named A.
  ['number', 'A', 'A'],
  ['number', `INTERNAL-${unknown}`, 'aaaaaaaa…0003'],
  ['note', null, '—'],
  ['extraMarkings', [{ color: 'RED', identifier: 'Ring 13' }], 'Rot · Ring 13'],
])('shows the field %s with the value %o as "%s"', (field, value, text) => {
  expect(nameFieldValue(field, value, names)).toBe(text);
});

it('lists the changed fields, but not the time of the change', () => {
  // '7.00' and 7 are the same diameter once both are read as numbers, so only the note differs.
  const before = { note: null, number: '1', diameter: '7.00', updatedAt: 'a' };
  expect(listDifferences(before, { note: 'x', number: '1', diameter: 7, updatedAt: 'b' })).toEqual([
    { field: 'note', before: null, after: 'x' },
  ]);
});
