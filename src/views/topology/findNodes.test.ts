import { expect, it } from 'vitest';
import { findNodes } from './findNodes.ts';

const cabinets = Array.from({ length: 12 }, (_, index) => ({
  label: `KVz ${index + 1}`,
  address: index === 11 ? 'Uferweg 3' : '',
}));

it.each([
  ['blanks', '  ', []],
  ['a name in any case', ' kvz 1', ['KVz 1', 'KVz 10', 'KVz 11', 'KVz 12']],
  ['an address', 'uferweg', ['KVz 12']],
  ['what many have', 'KVz', cabinets.slice(0, 8).map(({ label }) => label)],
])('%s', (_what, text, expected) => {
  expect(findNodes(cabinets, text).map(({ label }) => label)).toEqual(expected);
});
