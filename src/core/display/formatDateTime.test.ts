import { expect, it, vi } from 'vitest';
import { formatDateTime } from './formatDateTime.ts';

it.each([
  ['2026-03-02T23:30:00Z', 'de-DE', '03.03.26, 00:30'],
  [Date.parse('2026-07-02T10:00:00Z'), 'ru-RU', '02.07.2026, 12:00'],
  ['', 'de-DE', ''],
  [null, 'de-DE', ''],
  ['yesterday', 'de-DE', 'yesterday'],
])('formatDateTime writes %j in %s as %j', (time, locale, expected) => {
  expect(formatDateTime(time, locale, 'Europe/Berlin')).toBe(expected);
});

it('formatDateTime follows the device into another time zone', () => {
  const shown = ['Europe/Berlin', 'Europe/Helsinki', 'Europe/Berlin'].map((zone) => {
    vi.stubEnv('TZ', zone);
    return formatDateTime('2026-03-02T10:00:00Z', 'de-DE');
  });
  vi.unstubAllEnvs();
  expect(shown).toEqual(['02.03.26, 11:00', '02.03.26, 12:00', '02.03.26, 11:00']);
});
