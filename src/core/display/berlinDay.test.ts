import { expect, it, vi } from 'vitest';
import { addDays, formatBerlinDate, toMonthStart, toWeekStart } from './berlinDay.ts';

it.each([
  ['2026-12-24T22:59:59Z', '2026-12-24'],
  ['2026-12-24T23:00:00Z', '2026-12-25'],
  ['2026-07-01T21:59:59Z', '2026-07-01'],
  ['2026-07-01T22:00:00Z', '2026-07-02'],
  ['2026-01-01T05:00:00+14:00', '2025-12-31'],
])('formatBerlinDate turns %s into %s', (time, day) => {
  expect(formatBerlinDate(time)).toBe(day);
});

it('formatBerlinDate returns the day in UTC if the device supports no time zones', async () => {
  vi.resetModules();
  const { formatBerlinDate: formatDay } = await import('./berlinDay.ts');
  vi.stubGlobal('Intl', {});
  expect(formatDay('2026-12-24T23:30:00Z')).toBe('2026-12-24');
});

it.each([
  ['2026-01-01', -1, '2025-12-31'],
  ['2028-02-28', 1, '2028-02-29'],
  ['2026-03-28', 2, '2026-03-30'],
  ['2026-12-24', 31, '2027-01-24'],
])('addDays of %s and %i days is %s', (day, count, expected) => {
  expect(addDays(day, count)).toBe(expected);
});

it.each([
  ['Sunday', '2026-03-01', '2026-02-23', '2026-03-01'],
  ['Monday', '2026-03-02', '2026-03-02', '2026-03-01'],
  ['Saturday', '2026-01-03', '2025-12-29', '2026-01-01'],
])('the week and month of a %s, %s, begin on %s and %s', (_, day, week, month) => {
  expect([toWeekStart(day), toMonthStart(day)]).toEqual([week, month]);
});
