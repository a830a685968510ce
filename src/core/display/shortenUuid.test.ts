import { expect, it } from 'vitest';
import { shortenUuid } from './shortenUuid.ts';

const id = '3F1C9A52-0000-4000-8000-1234567890AB';

it.each([
  [id, '', { primary: '3F1C9A52…90AB', full: id, isShortened: true }],
  [undefined, id, { primary: '3F1C9A52…90AB', full: id, isShortened: true }],
  [' KVz 12 ', '', { primary: 'KVz 12', full: 'KVz 12', isShortened: false }],
  [' ', 'Kabel', { primary: 'Kabel', full: 'Kabel', isShortened: false }],
  [null, undefined, { primary: '', full: '', isShortened: false }],
])('shortenUuid shortens only a whole record id: %j with the fallback %j', (value, fallback, expected) => {
  expect(shortenUuid(value, fallback)).toEqual(expected);
});
