import { expect, test } from 'vitest';
import { decodeBase64, encodeBase64, encodeBase64Url } from './base64.ts';

// Node.js 20 lacks the browsers' native conversion, so this tests the fallback.
test.each([0, 1, 2, 3, 24_576, 24_577, 100_000])('encodes and decodes %d bytes', (length) => {
  const bytes = Uint8Array.from({ length }, (_, index) => (index * 7) % 256);
  const text = encodeBase64(bytes);
  expect(text).toBe(Buffer.from(bytes).toString('base64'));
  expect(decodeBase64(text)).toEqual(bytes);
  expect(encodeBase64Url(bytes)).toBe(Buffer.from(bytes).toString('base64url'));
});
