import { expect, it } from 'vitest';
import { cleanLabel } from './cleanLabel.ts';

const id = '3F1C9A52-0000-4000-8000-1234567890AB';

it.each([
  [`INTERNAL-${id} · Muffe 3`, 'Muffe 3'],
  [`Muffe 3/internal-${id.toLowerCase()}`, 'Muffe 3'],
  [id, 'Muffe'],
  [null, 'Muffe'],
  ['KVz 7 /', 'KVz 7'],
  [`KVz 7 · ${id} · Nord`, 'KVz 7 ·  · Nord'],
  [7, '7'],
])('cleanLabel of %j is %j', (value, expected) => {
  expect(cleanLabel(value, 'Muffe')).toBe(expected);
});
