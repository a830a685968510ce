import { z } from 'zod';

const share = z.number().min(0).max(1);
const extent = z.number().min(0.000001).max(1);
/** Tolerates rounding errors of a rectangle that reaches the edge of the page. */
const edge = 1.000000001;

/** A rectangle on a page, in fractions of the page size, measured from the top left corner. */
export const PageRect = z
  .object({ x: share, y: share, width: extent, height: extent })
  .refine((rect) => rect.x + rect.width <= edge && rect.y + rect.height <= edge, 'Rectangle outside page');
export type PageRect = z.infer<typeof PageRect>;

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The page in its own units, with y growing upwards: [xMin, yMin, xMax, yMax]. */
export type PageBox = readonly number[];
/** [a, b, c, d, e, f] maps the page point (X, Y) to the screen point (a·X + c·Y + e, b·X + d·Y + f). */
export type ViewportTransform = readonly number[];

/** Converts a rectangle on the page to screen pixels. Also works for rotated pages. */
export function pageRectToViewport(
  rect: Rectangle,
  pageBox: PageBox,
  transform: ViewportTransform,
): Rectangle {
  const [xMin = 0, yMin = 0, xMax = 0, yMax = 0] = pageBox;
  const [pageWidth, pageHeight] = [xMax - xMin, yMax - yMin];
  const onPage = {
    x: xMin + rect.x * pageWidth,
    y: yMax - (rect.y + rect.height) * pageHeight,
    width: rect.width * pageWidth,
    height: rect.height * pageHeight,
  };
  return transformRectangle(onPage, transform);
}

/**
 * Inverse of `pageRectToViewport`. A rectangle beyond the edge can come out too wide or too high: `PageRect`
 * refuses it.
 */
export function viewportRectToPage(
  rect: Rectangle,
  pageBox: PageBox,
  transform: ViewportTransform,
): Rectangle {
  const [xMin = 0, yMin = 0, xMax = 0, yMax = 0] = pageBox;
  const [pageWidth, pageHeight] = [xMax - xMin, yMax - yMin];
  const onPage = transformRectangle(rect, invert(transform));
  return {
    x: clampShare((onPage.x - xMin) / pageWidth),
    y: clampShare((yMax - (onPage.y + onPage.height)) / pageHeight),
    width: Math.min(1, onPage.width / pageWidth),
    height: Math.min(1, onPage.height / pageHeight),
  };
}

function invert([a = 0, b = 0, c = 0, d = 0, e = 0, f = 0]: ViewportTransform): ViewportTransform {
  const determinant = a * d - b * c;
  if (!determinant) throw new Error('Invalid viewport');
  return [d, -b, -c, a, c * f - d * e, b * e - a * f].map((entry) => entry / determinant);
}

/** Returns the bounding box of the transformed rectangle. For a rectangle in page units, `y` is the lower edge. */
export function transformRectangle(
  { x, y, width, height }: Rectangle,
  [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0]: ViewportTransform,
): Rectangle {
  const corners = [
    [x, y],
    [x + width, y],
    [x, y + height],
    [x + width, y + height],
  ] as const;
  const xs = corners.map(([cornerX, cornerY]) => a * cornerX + c * cornerY + e);
  const ys = corners.map(([cornerX, cornerY]) => b * cornerX + d * cornerY + f);
  const [left, top] = [Math.min(...xs), Math.min(...ys)];
  return { x: left, y: top, width: Math.max(...xs) - left, height: Math.max(...ys) - top };
}

function clampShare(value: number): number {
  return Math.min(1, Math.max(0, value));
}
