/*
 * Checks how presets and field changes turn into a period, and how a period is written for users.
 * All days are fixed strings, so the results don't depend on the clock.
 */
import { describe, expect, it } from 'vitest';
import { chooseFrom, chooseMode, choosePreset, describeDays, isInverted } from './periodChoice.ts';

// 2026-03-01 is a Sunday, so its week began on Monday, 2026-02-23. On a Monday or the first of a
// month the range has one day, yet its mode stays "range".
it.each([
  ['today', '2026-03-01', 'single', '2026-03-01', '2026-03-01'],
  ['yesterday', '2026-01-01', 'single', '2025-12-31', '2025-12-31'],
  ['week', '2026-03-01', 'range', '2026-02-23', '2026-03-01'],
  ['week', '2026-03-02', 'range', '2026-03-02', '2026-03-02'],
  ['month', '2026-03-01', 'range', '2026-03-01', '2026-03-01'],
] as const)('the preset “%s” selects the right days on %s', (preset, today, mode, from, to) => {
  expect(choosePreset(preset, today)).toEqual({ mode, from, to });
});

describe('the last day of the period', () => {
  const [early, late] = ['2026-03-01', '2026-03-05'];

  // ISO days sort as text in the order of time, and an empty string sorts before them all. That is
  // why a missing last day becomes the first day.
  it.each([
    ['a single date', 'single', early, late, early],
    ['a range', 'range', early, late, late],
    ['a range that would end before it begins', 'range', late, early, late],
    ['a range without a last day', 'range', early, '', early],
  ] as const)('is correct after the user has switched to %s', (_, mode, from, to, expected) => {
    expect(chooseMode({ from, to }, mode)).toEqual({ mode, from, to: expected });
  });

  it('follows the first day only if there is a single date', () => {
    expect(chooseFrom({ mode: 'single', from: early, to: early }, late).to).toBe(late);
    // A range keeps its last day even if the new first day is later, here 2026-03-05 to
    // 2026-03-01. It is reported as inverted, not corrected.
    const inverted = chooseFrom({ mode: 'range', from: early, to: early }, late);
    expect([inverted.to, isInverted(inverted)]).toEqual([early, true]);
    expect(isInverted({ from: late, to: '' })).toBe(false);
  });
});

// Equal days are written once, and an empty one is left out. The year 275761 lies beyond what a
// Date can hold, so that day appears as it was entered.
it.each([
  ['2026-03-01', '2026-03-01', '01.03.2026'],
  ['2026-03-01', '2026-03-05', '01.03.2026 – 05.03.2026'],
  ['2026-03-01', '', '01.03.2026'],
  ['275761-01-01', '275761-01-01', '275761-01-01'],
])('formats the period from %j to %j as %s', (from, to, expected) => {
  expect(describeDays({ from, to }, 'de-DE')).toBe(expected);
});
