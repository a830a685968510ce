/** From a source tube to its target, in pixels from the drawing's top left corner. */
export interface CurveLine {
  readonly x1: number;
  readonly y1: number;
  readonly x2: number;
  readonly y2: number;
}

/** However close the dots are, the line leaves and arrives level. */
const LEAST_BEND = 44;

export function spliceCurvePath({ x1, y1, x2, y2 }: CurveLine): string {
  const bend = Math.max(LEAST_BEND, 0.48 * Math.abs(x2 - x1));
  const point = (x: number, y: number) => `${x.toFixed(1)} ${y.toFixed(1)}`;
  return `M ${point(x1, y1)} C ${point(x1 + bend, y1)}, ${point(x2 - bend, y2)}, ${point(x2, y2)}`;
}
