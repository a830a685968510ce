/*
 * Checks that clear spellings give one number, while a text with two meanings gives null from
 * toMeasure and both readings from findMeanings.
 */
import { expect, test } from 'vitest';
import { findMeanings, toMeasure } from './toMeasure.ts';

// "0,420" is clear because findMeanings needs a first digit from 1 to 9, and "101,1250" because
// four digits follow the comma. "42O" ends in a letter.
test.each([
  ['420', 420],
  ['95,5', 95.5],
  ['95.5', 95.5],
  ['0.125', 0.125],
  ['0,420', 0.42],
  ['101,1250', 101.125],
  ['1420.125', 1420.125],
  ['1 420', 1420],
  ['1\u00a0420,5', 1420.5],
  ['1.420,5', 1420.5],
  ['1,420.5', 1420.5],
  ['1.420.300,0', 1420300],
  ['420 m', 420],
  ['420m', 420],
  ['420 mm', null],
  ['0,42 km', null],
  ['-5', null],
  ['42O', null],
  ['1.42.5', null],
  ['1.420', null],
  ['1,420', null],
  ['1,420 m', null],
  ['', null],
])('parses "%s" as %s', (text, measure) => {
  expect(toMeasure(text, 'm')).toBe(measure);
});

test('returns both meanings of a point or comma before three digits', () => {
  expect(findMeanings('1.420 m', 'm')).toEqual({ whole: '1420', decimal: '1,42' });
  expect(findMeanings('1,420')).toEqual({ whole: '1420', decimal: '1,42' });
  expect(findMeanings('12.125')).toEqual({ whole: '12125', decimal: '12,125' });
  expect(findMeanings('95.5')).toBeNull();
});
