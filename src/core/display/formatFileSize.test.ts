import { expect, it } from 'vitest';
import { formatFileSize } from './formatFileSize.ts';

it.each([
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [1536, '1.5 KB'],
  [1024 * 1024, '1.00 MB'],
  [14.25 * 1024 * 1024, '14.25 MB'],
])('formatFileSize writes %i bytes as %s', (bytes, text) => expect(formatFileSize(bytes)).toBe(text));
