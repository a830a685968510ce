import { expect, it } from 'vitest';
import { formatReading, markerDifference, parseReading } from './decimals.ts';

it.each([
  ['120,5', '120.5'],
  [' 120.50 ', '120.5'],
  ['0', '0'],
  ['1000000000', '1000000000'],
  ['999999999,999999', '999999999.999999'],
  ['1000000000,000001', null],
  ['1,1234567', null],
  ['1.234,5', null],
  ['-1', null],
  ['1e3', null],
  ['12,', null],
  ['', null],
])('%j is read as %j', (typed, expected) => {
  expect(parseReading(typed)).toBe(expected);
});

it.each([
  [12.5, '10.25', '2.25'],
  [20.1, 120.3, '100.2'],
  ['7', '7.000', '0'],
  [3, '1.5', '1.5'],
  [0.000001, 1_000_000_000, '999999999.999999'],
  ['1.1234567', 1, null],
  ['', 1, null],
  [null, undefined, null],
])('from %j to %j it is %j', (a, b, expected) => {
  expect(markerDifference(a, b)).toBe(expected);
});

it.each([
  ['1234.5', 'de-DE', '1234,5'],
  [100.5, 'ru-RU', '100,5'],
  [7, 'en', '7'],
  [null, 'de-DE', ''],
])('%j in %s reads %j, and is read back the same', (reading, locale, expected) => {
  const shown = formatReading(reading, locale);
  expect(shown).toBe(expected);
  expect(parseReading(shown)).toBe(reading === null ? null : String(reading));
});
