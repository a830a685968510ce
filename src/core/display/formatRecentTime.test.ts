import { expect, test } from 'vitest';
import { formatRecentTime } from './formatRecentTime.ts';

const now = new Date(2026, 2, 1, 0, 30);

test.each([
  [new Date(2026, 2, 1, 0, 5), 'de-DE', 'Heute, 00:05'],
  [new Date(2026, 1, 28, 23, 50), 'de-DE', 'Gestern, 23:50'],
  [new Date(2026, 1, 28, 7, 12), 'ru-RU', 'Вчера, 07:12'],
  [new Date(2026, 1, 27, 7, 12), 'de-DE', '27.02.26, 07:12'],
])('formatRecentTime writes %s in %s as %s', (time, locale, text) => {
  expect(formatRecentTime(time.toISOString(), locale, now)).toBe(text);
});
