import { expect, it } from 'vitest';
import { makeEnd } from '../editingFixtures.ts';
import { cableMarkerLength, parseMarkerValue } from './cableEnds.ts';
import { sortCableDrums } from './sortCableDrums.ts';

it.each([
  [{ marker: 120.5 }, { marker: 20 }, '100.5'],
  [{ marker: 20 }, { marker: 120.3 }, '100.3'],
  [{ marker: 0 }, { marker: 7 }, '7'],
  [{ marker: null }, { marker: 7 }, null],
  [{ marker: 1, markerIssue: 'Skala fehlt' }, { marker: 7 }, null],
])('between the ends %j and %j, the length of the cable is %s', (a, b, expected) => {
  const ends = [makeEnd({ side: 'B', ...b }), makeEnd({ side: 'A', ...a })];
  expect(cableMarkerLength({ ends })).toBe(expected);
});

it('a cable without its second end has no length', () => {
  expect(cableMarkerLength({ ends: [makeEnd({ marker: 1 })] })).toBeNull();
});

it.each([
  ['120,5', 120.5],
  ['', null],
  ['12 m', null],
  ['1000000001', null],
])('reads the typed marker %j as %j', (typed, expected) => {
  expect(parseMarkerValue(typed)).toBe(expected);
});

it('lists the drums in use by matching fibre count, then by remaining length, then by number', () => {
  const drum = (drumNumber: string, rezizCount: number, remainingMeters: number) =>
    ({ id: drumNumber, drumNumber, rezizCount, remainingMeters, status: 'ACTIVE' }) as const;
  const drums = [
    drum('D1', 96, 900),
    drum('D10', 144, 500),
    drum('D3', 144, 300),
    { ...drum('D4', 144, 800), status: 'EMPTY' } as const,
    drum('D2', 144, 500),
  ];
  const order = (rezizCount: number | null) => sortCableDrums(drums, rezizCount).map(({ id }) => id);
  expect(order(144)).toEqual(['D2', 'D10', 'D3', 'D1']);
  expect(order(null)).toEqual(['D1', 'D2', 'D10', 'D3']);
});
