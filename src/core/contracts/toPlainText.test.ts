import { expect, test } from 'vitest';
import { toPlainLine, toPlainText } from './toPlainText.ts';

test.each([
  ['KVz\u00a0301', 'non-breaking space'],
  ['KVz \u200b 301', 'invisible character between two spaces'],
  ['\ufeffKV\ufeffz\t301\u2009', 'tab, thin space and byte order marks'],
  ['K\u00adVz\r\n301', 'soft hyphen and line break'],
  ['K\u0001Vz  301', 'control character'],
])('toPlainLine normalizes %j: %s', (text) => {
  expect(toPlainLine(text)).toBe('KVz 301');
});

test('toPlainText joins letters with their accents and replaces non-breaking hyphens', () => {
  expect(toPlainText('Gru\u200d\u0308nstraße\u00a07\u20119 Йод И\u0306од')).toBe('Grünstraße 7-9 Йод Йод');
});

test('toPlainText keeps the line breaks of a note', () => {
  expect(toPlainText('Schlüssel\u00a0 beim\r\nHausmeister – 2.\u202fOG')).toBe(
    'Schlüssel beim\nHausmeister – 2. OG',
  );
});

test('toPlainText returns the same text with and without its fast path', () => {
  const usual = Array.from({ length: 0x2200 }, (_, code) => String.fromCharCode(code)).filter(
    (letter) => letter !== '\r',
  );
  for (const letter of usual) {
    const around = `a${letter}b`;
    // The invisible character forces the full normalization, which must return the same text.
    expect(toPlainText(around)).toBe(toPlainText(`${around}\u200b`));
  }
});
