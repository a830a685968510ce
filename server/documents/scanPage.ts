import type { PdfPage } from './writePdf.ts';

const PAPER = 246;
const INK = 40;
const RULE_EVERY = 200;

/** For tests: a page as a scanner creates it, with an image of ruled paper and no text. */
export function scanPage({ width, height }: Pick<PdfPage, 'width' | 'height'>, dotsPerInch = 300): PdfPage {
  const columns = Math.round((width / 72) * dotsPerInch);
  const rows = Math.round((height / 72) * dotsPerInch);
  const pixels = new Uint8Array(columns * rows);
  // Adds noise, so that compressed files are as large as real scans.
  let grain = 1;
  for (let at = 0; at < pixels.length; at += 1) {
    grain = (grain * 48_271) % 2_147_483_647;
    pixels[at] = PAPER + (grain % 8);
  }
  for (let row = RULE_EVERY; row < rows; row += RULE_EVERY) {
    pixels.fill(INK, row * columns + RULE_EVERY, (row + 6) * columns - RULE_EVERY);
  }
  return { width, height, lines: [], images: [{ x: 0, y: 0, width, height, columns, rows, pixels }] };
}
