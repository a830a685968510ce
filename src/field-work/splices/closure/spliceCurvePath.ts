/** A line from a source tube to its target tube, in pixels from the top left corner of the diagram. */
export interface CurveLine {
  readonly x1: number;
  readonly y1: number;
  readonly x2: number;
  readonly y2: number;
}

/**
 * The least distance of a line's control points from its ends, so that the line is horizontal at both ends even if
 * they are close together.
 */
const LEAST_BEND = 44;

export function spliceCurvePath({ x1, y1, x2, y2 }: CurveLine): string {
  const bend = Math.max(LEAST_BEND, 0.48 * Math.abs(x2 - x1));
  const point = (x: number, y: number) => `${x.toFixed(1)} ${y.toFixed(1)}`;
  return `M ${point(x1, y1)} C ${point(x1 + bend, y1)}, ${point(x2 - bend, y2)}, ${point(x2, y2)}`;
}
