import { expect, it } from 'vitest';
import { canTake } from './canTake.ts';
import { tubeOf } from './planningFixtures.ts';

const confirmed = { occupancyConfirmedAt: '2026-01-01T00:00:00Z' };
const unknown = { occupancyConfirmedAt: null };

it.each([
  ['FREE', [], confirmed, true],
  ['RESERVED', ['own'], confirmed, true],
  ['RESERVED', ['own'], unknown, false],
  ['RESERVED', ['own', 'other'], confirmed, false],
  ['RESERVED', ['other'], confirmed, false],
  ['RESERVED', [], confirmed, false],
  ['OCCUPIED', ['own'], confirmed, false],
  ['CONFLICT', ['own'], confirmed, false],
  ['UNKNOWN', [], unknown, false],
] as const)(
  'the proposal "own" can use a position that is %s and claimed by %j, on an EVS with %j: %s',
  (state, proposalIds, evs, expected) => {
    expect(canTake({ state, proposalIds: [...proposalIds], assignments: [] }, evs, 'own')).toBe(expected);
  },
);

it('a reserved position can’t be used once a tube is assigned to it', () => {
  const position = { state: 'RESERVED' as const, proposalIds: ['own'] };
  const assignments = [{ sourceTube: tubeOf('HK 1', 1) }];
  expect(canTake({ ...position, assignments }, confirmed, 'own')).toBe(false);
});
