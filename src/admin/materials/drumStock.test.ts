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

it('lists each drum in use once, as the newest package describes it', () => {
  const { status: _untold, ...held } = { ...drum, id: 'held' };
  const without = { issuedAt: '2026-05-02T08:00:00Z' };
  const older = {
    issuedAt: '2026-05-01T08:00:00Z',
    cableDrums: [{ ...drum, remainingMeters: 1 }, held as CableDrum, { ...drum, id: 'empty' }],
  };
  // Only a part of this package has been refreshed since April.
  const newest = {
    issuedAt: '2026-04-01T08:00:00Z',
    serverProgressAt: '2026-05-01T09:00:00Z',
    cableDrums: [
      drum,
      { ...drum, id: 'empty', status: 'EMPTY' as const },
      { ...drum, id: 'back', status: 'RETURNED' as const },
    ],
  };
  expect(listHeldDrums([without, older, newest])).toEqual([drum, held]);
  expect(listHeldDrums([])).toEqual([]);
});
