import { expect, it } from 'vitest';
import type { TechnicalChange } from '../../../core/contracts/technicalChanges.ts';
import { makeCable } from '../../../editing/editingFixtures.ts';
import { nameChangedCable } from './nameChangedCable.ts';

function change(cableDesignation: string, members: Partial<TechnicalChange> = {}): TechnicalChange {
  return {
    ...{ id: cableDesignation, version: 0, mode: 'CORRECT', state: 'APPLIED', reason: 'Bagger', plans: [] },
    connection: { cableDesignation, lineIdentifier: 'K3' },
    ...members,
  };
}

const cables = [makeCable({ cableDesignation: 'VK 3 neu', lineIdentifier: 'K3' })];
const replacement = change('VK 3', { mode: 'REPLACE' });

it.each([
  ['replaced by the change', replacement, [], 'VK 3'],
  ['replaced by another change', change('VK 3'), [replacement], 'VK 3'],
  ['only renamed', change('VK 3'), [], 'VK 3 neu'],
  [
    'renamed, with a replacement in preparation',
    change('VK 3', { mode: 'REPLACE', state: 'DRAFT' }),
    [],
    'VK 3 neu',
  ],
  ['renamed after it had replaced another one', change('VK 3b'), [replacement], 'VK 3 neu'],
  [
    'laid in place of another one with the same name, and is to be changed again',
    change('VK 3', { state: 'DRAFT' }),
    [replacement],
    'VK 3 neu',
  ],
])('names a cable that was %s', (_case, about, others, name) => {
  expect(nameChangedCable(about, [about, ...others], cables)).toBe(name);
});
