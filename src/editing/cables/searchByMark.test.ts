import { expect, it } from 'vitest';
import { testCable, testId } from '../../offline/testing/workFixtures.ts';
import { searchByMark } from './searchByMark.ts';

const line = crypto.randomUUID();
// Their ids begin with the codes of their letters: 6100…, 6200…, 3100….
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
])('asks the server for what it knows of the cable: "%s"', (typed, asked) => {
  expect(searchByMark(typed, cables)).toBe(asked);
});

it('leaves a text alone that stands in a name, and a number that a manhole can have', () => {
  const named = testCable(testId('c'), { label: 'HK 3100 Nord' });
  expect(searchByMark('3100', cables)).toBe('HK');
  expect(searchByMark('3100', [...cables, named])).toBe('3100');
  expect(searchByMark('3100', cables, true)).toBe('3100');
  expect(searchByMark('Kabel 3100', cables, true)).toBe('HK');
});
