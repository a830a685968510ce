import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { parseRetryAfter } from './parseRetryAfter.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-03-02T10:00:00Z') });
});
afterEach(() => {
  vi.useRealTimers();
});

it.each([
  ['2', 5_000],
  ['0.5', 5_000],
  [' 30 ', 30_000],
  ['7.0001', 7_001],
  ['3600', 600_000],
  ['Mon, 02 Mar 2026 10:00:20 GMT', 20_000],
  ['Mon, 02 Mar 2026 09:59:00 GMT', 15_000],
  ['0', 15_000],
  ['-2', 15_000],
  ['soon', 15_000],
  ['', 15_000],
  [null, 15_000],
])('parseRetryAfter reads %j as %i ms', (header, expected) => {
  expect(parseRetryAfter(header)).toBe(expected);
});

it('parseRetryAfter returns the default of the caller if the header is missing', () => {
  expect(parseRetryAfter(null, 30_000)).toBe(30_000);
});
