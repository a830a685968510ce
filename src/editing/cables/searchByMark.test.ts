import { expect, it } from 'vitest';
import { testCable, testId } from '../../offline/testing/workFixtures.ts';
import { searchByMark } from './searchByMark.ts';

const line = crypto.randomUUID();
// The ids begin with the hexadecimal character codes of 'a', 'b' and '1': 6100…, 6200… and 3100….
const cables = [
  testCable('a', { label: 'VK 1' }),
  testCable('b', { label: line }),
  testCable('1', { label: 'HK' }),
];

it.each([
  ['Kabel 6100', 'VK 1'],
  ['6200', line],
  ['VK 1', 'VK 1'],
  ['7f39', '7f39'],
])('replaces the mark of a cable by a text that the server knows: "%s"', (typed, asked) => {
  expect(searchByMark(typed, cables)).toBe(asked);
});

it('doesn’t replace a text that occurs in a cable’s name, or a number that may belong to a manhole', () => {
  const named = testCable(testId('c'), { label: 'HK 3100 Nord' });
  expect(searchByMark('3100', cables)).toBe('HK');
  expect(searchByMark('3100', [...cables, named])).toBe('3100');
  expect(searchByMark('3100', cables, true)).toBe('3100');
  expect(searchByMark('Kabel 3100', cables, true)).toBe('HK');
});
