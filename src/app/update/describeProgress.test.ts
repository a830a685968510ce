import { expect, test } from 'vitest';
import { describeProgress } from './describeProgress.ts';

const megabyte = 1024 * 1024;

test.each([
  [0, 0, 0, '0\u00a0%'],
  [42, 12 * megabyte, 28.5 * megabyte, '42\u00a0% (12.0 / 28.5 MB)'],
  [-1, 12 * megabyte, 0, '(12.0 MB)'],
  [-1, 0, 0, ''],
])(
  'describes a download of %d percent, %d of %d bytes',
  (progress, downloadedBytes, totalBytes, expected) => {
    expect(describeProgress({ progress, downloadedBytes, totalBytes })).toBe(expected);
  },
);
