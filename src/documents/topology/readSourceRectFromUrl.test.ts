import { expect, it } from 'vitest';
import { readSourceRectFromUrl } from './readSourceRectFromUrl.ts';

const rect = { x: 0.5, y: 0, width: 0.5005, height: 0.1 };

it.each<[page: string, rect: unknown, isAccepted: boolean]>([
  ['2', rect, true],
  ['2', { ...rect, width: 0.502 }, false],
  ['2', { ...rect, y: -0.1 }, false],
  ['2', { ...rect, height: '0.1' }, false],
  ['2', null, false],
  ['0', rect, false],
  ['1.5', rect, false],
])('accepts a link to page %s with the area %j: %s', (sourcePage, sourceRect, isAccepted) => {
  const parameters = new URLSearchParams({ sourcePage, sourceRect: JSON.stringify(sourceRect) });
  const place = { id: 'audit-source', pageNumber: 2, ...rect };
  expect(readSourceRectFromUrl(parameters)).toEqual(isAccepted ? place : null);
});

it('ignores a malformed or missing area', () => {
  expect(readSourceRectFromUrl(new URLSearchParams('sourcePage=1&sourceRect={'))).toBeNull();
  expect(readSourceRectFromUrl(new URLSearchParams('sourcePage=1'))).toBeNull();
});
