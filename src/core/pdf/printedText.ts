import type { PageBox, Rectangle } from '../contracts/pageGeometry.ts';

/**
 * A piece of text from the renderer. `transform` contains the start and the direction of its baseline, in units of
 * the page.
 */
export interface PrintedPiece {
  readonly str: string;
  readonly transform: readonly number[];
  readonly width: number;
  readonly height: number;
}

/** Returns the text printed in a part of a page. The part is given in fractions of the page. */
export type PrintedText = (part: Rectangle) => string;

export function readPrinted(pieces: readonly PrintedPiece[], pageBox: PageBox): PrintedText {
  const placed = pieces
    .filter(({ str }) => str.trim() !== '')
    .map((piece) => ({ text: piece.str.trim(), ...middleOf(piece, pageBox) }));
  return ({ x, y, width, height }) =>
    placed
      .filter((one) => one.x >= x && one.x <= x + width && one.y >= y && one.y <= y + height)
      .map(({ text }) => text)
      .join(' ');
}

function middleOf({ transform, width, height }: PrintedPiece, pageBox: PageBox) {
  const [a = 1, b = 0, c = 0, d = 1, left = 0, bottom = 0] = transform;
  const [xMin = 0, yMin = 0, xMax = 1, yMax = 1] = pageBox;
  const along = width / 2 / (Math.hypot(a, b) || 1);
  // Capital letters fill about two thirds of the line height, so their middle is at one third.
  const above = height / 3 / (Math.hypot(c, d) || 1);
  return {
    x: (left + a * along + c * above - xMin) / (xMax - xMin),
    y: (yMax - (bottom + b * along + d * above)) / (yMax - yMin),
  };
}
