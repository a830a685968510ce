import { expect, it } from 'vitest';
import { findNodes } from './findNodes.ts';

const cabinets = Array.from({ length: 12 }, (_, index) => ({
  label: `KVz ${index + 1}`,
  address: index === 11 ? 'Uferweg 3' : '',
}));

it('returns the node with exactly this name first, and all others in their order', () => {
  const found = findNodes([...cabinets].reverse(), 'kvz 1');
  expect(found.map(({ label }) => label)).toEqual(['KVz 1', 'KVz 12', 'KVz 11', 'KVz 10']);
});

it('returns a closure with exactly this name first, whatever its manhole is called', () => {
  const closures = ['S1 · M10', 'S2 · M11', 'M1 · M2', 'S3 · M1'].map((label) => ({ label, address: '' }));
  expect(findNodes(closures, 'm1')[0]?.label).toBe('S3 · M1');
});

it.each([
  ['finds nothing for blanks', '  ', []],
  ['finds a name, regardless of its case', ' kvz 1', ['KVz 1', 'KVz 10', 'KVz 11', 'KVz 12']],
  ['finds an address', 'uferweg', ['KVz 12']],
  ['returns only the first eight nodes', 'KVz', cabinets.slice(0, 8).map(({ label }) => label)],
])('%s', (_what, text, expected) => {
  expect(findNodes(cabinets, text).map(({ label }) => label)).toEqual(expected);
});
