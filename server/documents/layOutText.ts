import { type Rectangle, transformRectangle } from '../../src/core/contracts/pageGeometry.ts';
import type { TextLine } from '../records/documents.ts';
import { beginsLabel, canGoOn, goesOn, LONGEST_LABEL, splitLabels } from './readObjects.ts';

/** A piece of text that the PDF places as a unit. */
export interface TextRun {
  readonly text: string;
  /** Maps a letter of height 1 to the page. The page's y axis points upwards. */
  readonly transform: readonly number[];
  readonly width: number;
}

/** One or more runs on a line. `from` and `to` are measured along the line, `base` perpendicular to it. */
interface Stretch {
  readonly text: string;
  /** The angle in degrees, and whether the text is mirrored. */
  readonly way: string;
  readonly from: number;
  readonly to: number;
  readonly base: number;
  readonly size: number;
  readonly box: Rectangle;
}

// All in multiples of the letter height.
const ASCENT = 1;
const DESCENT = 0.3;
const WORD_GAP = 0.1;
const WIDEST_GAP = 1;
const DEEPEST_OVERLAP = 0.3;
const SAME_BASE = 0.25;
const SAME_MARGIN = 0.5;
const LINE_FEED = { least: 0.8, most: 1.8 };
/** Limits the lines per cell of the grid. A cell is as small as a letter or two, so more lines aren't legible. */
const MOST_IN_CELL = 10;

/**
 * Returns the lines of text on a page, in any direction. Texts far apart at the same height are separate lines. A
 * label that is broken off is joined with the line below it.
 */
export function layOutText(runs: readonly TextRun[], pageBox: readonly number[]): TextLine[] {
  const lines: Stretch[] = [];
  for (const run of runs.flatMap(splitRun)) {
    const next = measure(run);
    const last = lines.at(-1);
    // Some programs draw a text twice to make it bold.
    const isShadow =
      last?.text === next.text &&
      isLevel(last, next) &&
      Math.abs(next.from - last.from) < WORD_GAP * next.size;
    if (isShadow) continue;
    if (last && follows(last, next)) lines[lines.length - 1] = join(last, next, spaceBetween(last, next));
    else lines.push(next);
  }
  return joinBroken(lines).map(({ text, box }) => ({
    text: text.trim().slice(0, LONGEST_LABEL + 1),
    rectangle: shareOf(box, pageBox),
  }));
}

/** Splits a run that contains several labels. Their widths are estimated from the number of letters. */
function splitRun(run: TextRun): TextRun[] {
  const labels = splitLabels(run.text);
  if (labels.length === 1) return [run];
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = run.transform;
  const letterWidth = run.width / run.text.length;
  const step = letterWidth / (Math.hypot(a, b) || 1);
  let letters = 0;
  return labels.map((text) => {
    const transform = [a, b, c, d, e + a * step * letters, f + b * step * letters];
    letters += text.length;
    return { text, transform, width: text.trimEnd().length * letterWidth };
  });
}

/** The area of a run, in the page's own units. */
export function boxOfRun({ transform, width }: Omit<TextRun, 'text'>): Rectangle {
  const [a = 0, b = 0, ...rest] = transform;
  const length = Math.hypot(a, b) || 1;
  const straight = { x: 0, y: -DESCENT, width, height: ASCENT + DESCENT };
  return transformRectangle(straight, [a / length, b / length, ...rest]);
}

const SMALLEST_SHARE = 0.001;

/** The part of a box that is on the page, in fractions of the page from its top left corner. */
export function shareOf(
  { x, y, width, height }: Rectangle,
  [left = 0, bottom = 0, right = 0, top = 0]: readonly number[],
): Rectangle {
  const cut = (from: number, to: number): readonly [number, number] => {
    const start = Math.min(1 - SMALLEST_SHARE, Math.max(0, from));
    return [start, Math.max(SMALLEST_SHARE, Math.min(1, to) - start)];
  };
  const across = cut((x - left) / (right - left), (x + width - left) / (right - left));
  const down = cut((top - y - height) / (top - bottom), (top - y) / (top - bottom));
  return { x: across[0], y: down[0], width: across[1], height: down[1] };
}

function measure(run: TextRun): Stretch {
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = run.transform;
  const length = Math.hypot(a, b) || 1;
  const [x, y] = [a / length, b / length];
  const side = a * d < b * c ? -1 : 1;
  const from = e * x + f * y;
  return {
    text: run.text,
    way: `${(Math.round((Math.atan2(b, a) * 180) / Math.PI) + 360) % 360} ${side}`,
    from,
    to: from + run.width,
    base: (f * x - e * y) * side,
    size: Math.hypot(c, d) || 1,
    box: boxOfRun(run),
  };
}

function isLevel(one: Stretch, other: Stretch): boolean {
  const tolerance = SAME_BASE * Math.min(one.size, other.size);
  return one.way === other.way && Math.abs(one.base - other.base) < tolerance;
}

function follows(line: Stretch, next: Stretch): boolean {
  const gap = (next.from - line.to) / Math.min(line.size, next.size);
  const isNext = isLevel(line, next) && gap > -DEEPEST_OVERLAP && gap < WIDEST_GAP;
  return isNext && line.text.length <= LONGEST_LABEL && !beginsLabel(next.text);
}

function spaceBetween(line: Stretch, next: Stretch): string {
  const isApart = next.from - line.to > WORD_GAP * next.size;
  return isApart && !/\s$/.test(line.text) && !/^\s/.test(next.text) ? ' ' : '';
}

function joinBroken(lines: readonly Stretch[]): Stretch[] {
  const fromTop = [...lines].sort((one, other) => other.base - one.base);
  const findBelow = searchBelow(fromTop);
  const wholes = new Map(lines.map((line) => [line, line]));
  for (const line of fromTop) {
    let last = canGoOn(line.text) ? line : undefined;
    while (last) {
      const whole = wholes.get(line);
      last = whole && findBelow(last).find((below) => wholes.has(below) && goesOn(whole.text, below.text));
      if (!whole || !last) break;
      wholes.set(line, join(whole, last, '\n'));
      wholes.delete(last);
    }
  }
  return [...wholes.values()];
}

/** Returns a function that finds the lines that follow below a line in the same block, the upper ones first. */
function searchBelow(fromTop: readonly Stretch[]): (line: Stretch) => Stretch[] {
  // One grid per cell size: with cells as large as the line's letters, a search covers only a few of them.
  const grids = new Map<number, ReadonlyMap<string, readonly number[]>>();
  return (line) => {
    const { size, base, way } = line;
    const cell = 2 ** Math.ceil(Math.log2(size));
    const grid = grids.get(cell) ?? makeGrid(fromTop, cell);
    grids.set(cell, grid);
    const rows = cellsBetween(base - LINE_FEED.most * size, base - LINE_FEED.least * size, cell);
    const near = marginsOf(line).flatMap((margin, side) =>
      cellsBetween(margin - SAME_MARGIN * size, margin + SAME_MARGIN * size, cell).flatMap((column) =>
        rows.flatMap((row) => grid.get(`${way} ${side} ${row} ${column}`) ?? []),
      ),
    );
    const places = [...new Set(near)].sort((one, other) => one - other);
    return places.flatMap((at) => fromTop[at] ?? []).filter((below) => isBelow(line, below));
  };
}

/** Maps grid cells to the indexes of the lines that have a margin there. */
function makeGrid(fromTop: readonly Stretch[], cell: number): ReadonlyMap<string, readonly number[]> {
  const grid = new Map<string, number[]>();
  for (const [at, line] of fromTop.entries()) {
    const row = Math.floor(line.base / cell);
    for (const [side, margin] of marginsOf(line).entries()) {
      const key = `${line.way} ${side} ${row} ${Math.floor(margin / cell)}`;
      const places = grid.get(key);
      if (!places) grid.set(key, [at]);
      else if (places.length < MOST_IN_CELL) places.push(at);
    }
  }
  return grid;
}

function cellsBetween(from: number, to: number, cell: number): number[] {
  return [...new Set([Math.floor(from / cell), Math.floor(to / cell)])];
}

/** Left, right and centre. */
function marginsOf({ from, to }: Stretch): number[] {
  return [from, to, (from + to) / 2];
}

/** Whether `next` is the next line below `line` in a block that is aligned left, right or centred. */
function isBelow(line: Stretch, next: Stretch): boolean {
  const feed = (line.base - next.base) / line.size;
  const margins = marginsOf(next);
  return (
    line.way === next.way &&
    feed > LINE_FEED.least &&
    feed <= LINE_FEED.most &&
    marginsOf(line).some((margin, side) => Math.abs((margins[side] ?? 0) - margin) < SAME_MARGIN * line.size)
  );
}

function join(line: Stretch, next: Stretch, between: string): Stretch {
  const [left, bottom] = [Math.min(line.box.x, next.box.x), Math.min(line.box.y, next.box.y)];
  const right = Math.max(line.box.x + line.box.width, next.box.x + next.box.width);
  const top = Math.max(line.box.y + line.box.height, next.box.y + next.box.height);
  return {
    ...line,
    text: line.text + between + next.text,
    to: Math.max(line.to, next.to),
    box: { x: left, y: bottom, width: right - left, height: top - bottom },
  };
}
