import { expect, it } from 'vitest';
import { crewUser } from '../../core/contracts/userFixtures.ts';
import { isClockWrong } from './identityLease.ts';

const day = 86_400_000;

it.each([
  ['a day behind', -day, true],
  ['half a minute behind', -30_000, false],
  ['an hour ahead', day / 24, false],
  // Downloaded projects can be used for a few days only, although the user may work offline for a week.
  ['six days ahead', 6 * day, true],
])('isClockWrong with a clock that is %s', (_, difference, expected) => {
  const verifiedAt = Date.parse('2026-03-29T00:59:59Z');
  expect(isClockWrong({ ...crewUser, offlineVerifiedAt: verifiedAt }, verifiedAt + difference)).toBe(
    expected,
  );
});
