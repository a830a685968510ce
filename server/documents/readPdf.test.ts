/*
 * Draws pages with writePdf, reads them back with readPdf and compares what comes out with what
 * went in. The helper puts the given lines on a single sheet and returns the lines found on it.
 * With it, one table of cases checks where text is found and another checks how separate pieces
 * become lines. The last test calls readPdf directly, twice at once, and measures how long this
 * process stays busy between timer ticks.
 */
import { expect, it } from 'vitest';
import type { TextLine } from '../records/documents.ts';
import { readPdf } from './readPdf.ts';
import { type PdfPage, writePdf } from './writePdf.ts';

const sheet = { width: 800, height: 600 };

/**
 * `lines` is spread last and so wins over any in `page`, while `page` can still replace the size
 * of the sheet or add a rotation.
 */
async function read(lines: PdfPage['lines'], page: Partial<PdfPage> = {}): Promise<TextLine[]> {
  const [found = []] = await readPdf(writePdf([{ ...sheet, ...page, lines }]));
  return found;
}

type Direction = NonNullable<PdfPage['lines'][number]['direction']>;

// The text is 136 points long and 12 high, and begins in the centre of the page.
it.each<[string, Direction, readonly number[]]>([
  ['to the right', [1, 0], [400, 288, 136, 15.6]],
  ['up the page', [0, 1], [388, 164, 15.6, 136]],
  ['down', [0, -1], [396.4, 300, 15.6, 136]],
  ['upside down', [-1, 0], [264, 296.4, 136, 15.6]],
  ['diagonally', [0.8, 0.6], [392.8, 208.8, 118.2, 94.1]],
])('finds the position of text that runs %s, even on a rotated page', async (_, direction, box) => {
  const text = 'Schacht S40, Uferweg 40';
  // The expected boxes are in points of the unrotated sheet, so the rotation of 90 must not change
  // them. For the diagonal case, the width is 136 × 0.8 + 15.6 × 0.6 ≈ 118.2 and the height is 136
  // × 0.6 + 15.6 × 0.8 ≈ 94.1.
  const [line, ...rest] = await read([{ text, x: 400, y: 300, direction }], { rotation: 90 });
  expect([line?.text, rest]).toEqual([text, []]);
  // Rectangles are fractions of the page, hence the scaling below. A missing rectangle becomes
  // zeros, which fails each case.
  const { x = 0, y = 0, width = 0, height = 0 } = line?.rectangle ?? {};
  const points = [x * sheet.width, y * sheet.height, width * sheet.width, height * sheet.height];
  for (const [at, value] of points.entries()) expect(Math.abs(value - (box[at] ?? 0))).toBeLessThan(1);
});

it.each<[string, PdfPage['lines'], string[]]>([
  [
    'labels side by side',
    [
      { text: 'KVz 301, Lindenweg 5', x: 50, y: 100 },
      // The second label is as close to the first as a word of the same label would be.
      { text: 'KVz 302, Lindenweg 7', x: 175, y: 100 },
      { text: '24 m', x: 350, y: 100 },
    ],
    ['KVz 301, Lindenweg 5', 'KVz 302, Lindenweg 7', '24 m'],
  ],
  [
    'a label in pieces, and one that is drawn twice to look bold',
    [
      { text: 'KVz 3', x: 50, y: 100 },
      { text: '01,', x: 83, y: 100 },
      { text: 'Lindenweg 5', x: 103, y: 100 },
      { text: 'KVz 302, Lindenweg 7', x: 50, y: 150 },
      { text: 'KVz 302, Lindenweg 7', x: 50.3, y: 150 },
    ],
    ['KVz 301, Lindenweg 5', 'KVz 302, Lindenweg 7'],
  ],
  [
    'labels that continue in the line below',
    [
      { text: 'KVz 301,', x: 50, y: 100 },
      { text: 'KVz 302, Lange Linden-', x: 300, y: 100 },
      { text: 'Lindenweg 5', x: 50, y: 114 },
      { text: 'straße 9', x: 300, y: 114 },
      { text: 'KVz 303,', x: 50, y: 200 },
      { text: 'KVz 304, Am Markt', x: 300, y: 200 },
      { text: 'Muffe M9, Schacht S40', x: 50, y: 214 },
      { text: 'Baujahr 2024', x: 300, y: 214 },
    ],
    [
      ...['KVz 301,\nLindenweg 5', 'KVz 302, Lange Linden-\nstraße 9'],
      ...['KVz 303,', 'KVz 304, Am Markt', 'Muffe M9, Schacht S40', 'Baujahr 2024'],
    ],
  ],
])('reads %s', async (_, lines, expected) => {
  expect((await read(lines)).map(({ text }) => text)).toEqual(expected);
});

it('keeps the server responsive while it reads pages with thousands of labels and other texts', async () => {
  const labels = Array.from({ length: 2500 }, (_, at) => `KVz ${at}, Am Hang ${at}`);
  const names = labels.map((text, at) => ({ text, x: 200 * (at % 4), y: at / 8, size: 1 }));
  // These labels are all in a few cells of the grid, and each could continue in any other.
  const map = Array.from({ length: 30_000 }, (_, at) => ({
    text: `KVz ${at % 7},`,
    x: 700,
    y: 500 + at / 1e4,
  }));
  const bytes = writePdf([{ ...sheet, lines: [...map, ...names] }]);
  let longestTurn = 0;
  let last = process.cpuUsage();
  const others = setInterval(() => {
    // The usage is in microseconds, hence the division. Time spent waiting doesn't count, but a
    // long synchronous turn delays this callback and shows up as one large value.
    longestTurn = Math.max(longestTurn, process.cpuUsage(last).user / 1000);
    last = process.cpuUsage();
  }, 1);
  const both = await Promise.all([readPdf(bytes), readPdf(bytes)]);
  clearInterval(others);
  for (const [page = []] of both) {
    expect(page.map(({ text }) => text).filter((text) => text.includes('Hang'))).toEqual(labels);
    // The page has 32,500 texts, so most of the repeated ones must not come back as lines of their
    // own.
    expect(page.length).toBeLessThan(10_000);
  }
  expect(longestTurn).toBeLessThan(500);
});
