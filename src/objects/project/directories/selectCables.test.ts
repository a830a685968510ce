import { expect, test } from 'vitest';
import type { ListedCable } from '../../../core/contracts/cables.ts';
import { selectCables } from './selectCables.ts';

function cable(name: string, calculatedLength: number | null, ends = ['', '']): ListedCable {
  const [endA = '', endB = ''] = ends;
  return {
    id: name,
    cableDesignation: name.startsWith('line') ? null : name,
    lineIdentifier: name,
    rezizCount: 12,
    calculatedLength,
    ends: [],
    endA: { label: endA },
    endB: { label: endB },
    updatedAt: null,
  };
}

const cables = [
  cable('VK 10', 20, ['PoP Aue', 'M1']),
  cable('line 3', null, ['M1', 'KVz 7']),
  cable('VK 2', 120.5, ['M2', 'KVz 8']),
  cable('VK 1', 0),
];

test.each([
  ['', 'label', ['line 3', 'VK 1', 'VK 2', 'VK 10']],
  ['', 'anything else', ['line 3', 'VK 1', 'VK 2', 'VK 10']],
  ['', 'length', ['line 3', 'VK 1', 'VK 10', 'VK 2']],
  ['vk 1', 'label', ['VK 1', 'VK 10']],
  ['m1', 'length', ['line 3', 'VK 10']],
  ['m1 kvz', 'label', ['line 3']],
  ['M9', 'label', []],
])('finds cables by “%s”, sorted by “%s”', (search, sort, expected) => {
  expect(selectCables(cables, { search, sort }).map(({ name }) => name)).toEqual(expected);
});
