import { expect, it } from 'vitest';
import { formatHkBdRanges } from './formatHkBdRanges.ts';

it.each([
  [[], '—'],
  [[5], 'HK-Bd 5'],
  [[3, 1, 2, 7, 2], 'HK-Bd 1–3, 7'],
  [[10, 9, 1, 2], 'HK-Bd 1–2, 9–10'],
])('formats %j as %s', (numbers, text) => expect(formatHkBdRanges(numbers)).toBe(text));
