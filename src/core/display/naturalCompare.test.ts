import { expect, it } from 'vitest';
import { compareNumbers, naturalCompare } from './naturalCompare.ts';

it('naturalCompare sorts numbers in labels by value', () => {
  const labels = ['PoP 1a', 'Muffe 10', 'PoP 1', 'Muffe 9'];
  expect(labels.sort(naturalCompare)).toEqual(['Muffe 9', 'Muffe 10', 'PoP 1', 'PoP 1a']);
  expect(naturalCompare('KVz', 'kvz')).not.toBe(0);
});

it('compareNumbers sorts missing numbers last', () => {
  const numbers = [undefined, 10, Number.NaN, 2, null];
  // Array.sort always puts undefined last, so the numbers are wrapped.
  const sorted = numbers.map((value) => ({ value })).sort((a, b) => compareNumbers(a.value, b.value));
  expect(sorted.map(({ value }) => value)).toEqual([2, 10, undefined, Number.NaN, null]);
  expect(compareNumbers(null, undefined)).toBe(0);
});
