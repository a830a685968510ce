import { expect, it } from 'vitest';
import { clampDecimal, formatReading, markerDifference, readDecimal } from './decimals.ts';

const marker = { min: 0, max: 1_000_000_000, places: 6, inMetres: true };
const latitude = { min: -90, max: 90 };
const degrees = { ...latitude, inDegrees: true };

it.each([
  ['120,5', marker, 120.5],
  [' 120.50 ', marker, 120.5],
  ['0', marker, 0],
  ['1000000000', marker, 1_000_000_000],
  ['999999999,999999', marker, 999_999_999.999999],
  ['1000000000,000001', marker, 'invalid'],
  ['1,1234567', marker, 'invalid'],
  ['1.234,5', marker, 1234.5],
  ['12 345', marker, 12_345],
  ['1.234.567', marker, 1_234_567],
  ['1.234', marker, 'invalid'],
  ['412.375', marker, 'invalid'],
  ['412,375', marker, 412.375],
  ['0.125', marker, 0.125],
  ['1234.567', marker, 1234.567],
  ['12.34,5', marker, 'invalid'],
  ['4.057', { min: 1, max: 1_000_000, places: 0, inMetres: true }, 4057],
  ['51.234', latitude, 51.234],
  ['-1', marker, 'invalid'],
  ['1e3', marker, 'invalid'],
  ['12,', marker, 'invalid'],
  ['12 m', marker, 'invalid'],
  ['', marker, null],
  ['  ', marker, null],
  ['-33,86882012345', latitude, -33.86882012345],
  ['90,1', latitude, 'invalid'],
  ['+52.5', latitude, 'invalid'],
  ['+52,5', degrees, 52.5],
  ['.5', degrees, 0.5],
  ['5e1', degrees, 50],
  ['90.000001', degrees, 'invalid'],
  ['5,2,5', degrees, 'invalid'],
  ['0x10', degrees, 'invalid'],
  ['1.234,5', latitude, 'invalid'],
  ['2,5', { min: 0, max: 10, places: 0 }, 'invalid'],
])('readDecimal reads %j with the limits %j as %j', (typed, limits, expected) => {
  expect(readDecimal(typed, limits)).toBe(expected);
});

it.each([
  ['25', '24'],
  ['-3', '0'],
  ['7,0', '7,0'],
  ['', ''],
  ['2x', '2x'],
])('clampDecimal turns %j into %j if at most 24 ducts are allowed', (typed, expected) => {
  expect(clampDecimal(typed, { min: 0, max: 24, places: 0 }, 'de-DE')).toBe(expected);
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
])('the length from marker %j to marker %j is %j', (a, b, expected) => {
  expect(markerDifference(a, b)).toBe(expected);
});

it.each([
  ['1234.5', 'de-DE', '1234,5'],
  [100.5, 'ru-RU', '100,5'],
  ['7.000', 'de-DE', '7'],
  [-33.86882012345, 'de-DE', '-33,86882012345'],
  [7, 'en', '7'],
  [null, 'de-DE', ''],
])(
  'formatReading writes %j in %s as %j, which readDecimal reads as the same number',
  (reading, locale, expected) => {
    const shown = formatReading(reading, locale);
    expect(shown).toBe(expected);
    expect(readDecimal(shown, { min: -10_000, max: 10_000 })).toBe(reading === null ? null : Number(reading));
  },
);

it('formatReading returns a number with an exponent as it is, not as an empty text', () => {
  expect(formatReading(1e-7, 'de-DE')).toBe('1e-7');
});
