import { afterEach, expect, test } from 'vitest';
import { readPdfViewState, storePdfViewState } from './pdfViewState.ts';

const fresh = { page: 1, scale: 0, rotation: 0, left: 0, top: 0 };

afterEach(() => localStorage.clear());

test('returns the view that was stored for a document', () => {
  const view = { page: 3, scale: 0.75, rotation: 270, left: -4, top: 812.5 };
  storePdfViewState('D', view);
  expect(readPdfViewState('D')).toEqual(view);
  expect(readPdfViewState('other')).toEqual(fresh);
});

test.each([
  ['{"page":0,"scale":20,"rotation":45,"left":-12,"top":"5"}', { ...fresh, left: -12 }],
  ['{"page":2.5,"scale":19.9}', { ...fresh, scale: 19.9 }],
  ['null', fresh],
  ['{"page":', fresh],
])('keeps only the valid values of %s', (text, view) => {
  localStorage.setItem('nrv.pdfView.D', text);
  expect(readPdfViewState('D')).toEqual(view);
});
