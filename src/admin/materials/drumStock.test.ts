import { expect, it } from 'vitest';
import type { CableDrum } from '../../core/contracts/materials.ts';
import { levelOfDrum, levelOfRezizCount, listHeldDrums, usedShare } from './drumStock.ts';

const drum: CableDrum = {
  ...{ id: '00000000-0000-4000-8000-000000000001', drumNumber: 'DR-1', rezizCount: 288, status: 'ACTIVE' },
  ...{ version: 0, initialMeters: 400, usedMeters: 0, remainingMeters: 400, supplier: null, note: null },
  ...{ isLowStock: false, isOverdrawn: false, usages: [] },
};

it.each([
  [0, 0, 0],
  [0, 120, 0],
  [400, 50, 13],
  [400, 500, 100],
])('a drum of %d m from which %d m were laid is %d %% used', (initialMeters, usedMeters, share) => {
  expect(usedShare({ ...drum, initialMeters, usedMeters })).toBe(share);
});

it('reports a drum as overdrawn rather than low, and a fibre count as low from 150 m down', () => {
  expect(levelOfDrum({ ...drum, isLowStock: true, isOverdrawn: true })).toBe('overdrawn');
  const levels = [151, 150, 0, -1].map((remainingMeters) =>
    levelOfRezizCount({ rezizCount: 288, remainingMeters, activeDrumCount: 1, usedMeters: 0 }),
  );
  expect(levels).toEqual(['normal', 'low', 'low', 'overdrawn']);
});

it('lists each drum in use once, as the first package describes it', () => {
  const { status: _untold, ...held } = { ...drum, id: 'held' };
  const first = { cableDrums: [drum, held as CableDrum] };
  const later = {
    cableDrums: [
      { ...drum, remainingMeters: 1 },
      { ...drum, id: 'empty', status: 'EMPTY' as const },
      { ...drum, id: 'back', status: 'RETURNED' as const },
    ],
  };
  expect(listHeldDrums([{}, first, later])).toEqual([drum, held]);
  expect(listHeldDrums([])).toEqual([]);
});
