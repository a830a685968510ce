import { expect, it } from 'vitest';
import { parseGroupRange } from './parseGroupRange.ts';

const oneToSix = [1, 2, 3, 4, 5, 6];

it.each([
  ['1–6', oneToSix],
  [' 1 - 6 ', oneToSix],
  ['1—6', oneToSix],
  ['5, 3,1', [5, 3, 1]],
  ['007', [7]],
  ['1-2, 10000', [1, 2, 10_000]],
])('parses the range "%s"', (text, numbers) => {
  expect(parseGroupRange(text, 10_000)).toEqual(numbers);
});

it.each([
  ['', 12, 'INVALID_RANGE'],
  ['1,,2', 12, 'INVALID_RANGE'],
  ['+1', 12, 'INVALID_RANGE'],
  ['3-', 12, 'INVALID_RANGE'],
  ['1-2-3', 12, 'INVALID_RANGE'],
  ['Bd 3', 12, 'INVALID_RANGE'],
  ['5-3', 12, 'INVALID_RANGE'],
  ['0', 12, 'INVALID_RANGE'],
  ['3', 2, 'INVALID_RANGE'],
  ['1', 0, 'INVALID_RANGE'],
  ['1', 10_001, 'INVALID_RANGE'],
  ['1', 1.5, 'INVALID_RANGE'],
  ['1'.padEnd(2001), 12, 'INVALID_RANGE'],
  ['1-3, 2', 12, 'DUPLICATE_GROUP'],
  ['1-2, 2-3, x', 12, 'DUPLICATE_GROUP'],
  ['1-3, x, 2', 12, 'INVALID_RANGE'],
])('refuses the range "%s" for a cable with %d tubes: %s', (text, maxNumber, fault) => {
  expect(() => parseGroupRange(text, maxNumber)).toThrow(fault);
});
