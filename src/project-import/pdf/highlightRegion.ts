import type { ImportRegion } from '../../core/contracts/importModel.ts';
import { pageRectToViewport, type Rectangle, transformRectangle } from '../../core/contracts/pageGeometry.ts';
import type { PageSheet } from '../../core/pdf/openPdf.ts';

/** The distance between the highlight and the region, in pixels. */
const MARGIN = 6;
const SMALLEST = { width: 24, height: 18 };

/** Returns the highlight around a region, in pixels of the page as it is shown, for any zoom and rotation. */
export function highlightRegion(
  region: ImportRegion,
  { pageBox, transform }: Pick<PageSheet, 'pageBox' | 'transform'>,
): Rectangle {
  const { x, y, width, height } =
    region.unit === 'NORMALIZED'
      ? pageRectToViewport(region, pageBox, transform)
      : transformRectangle(region, transform);
  return {
    x: Math.max(0, x - MARGIN),
    y: Math.max(0, y - MARGIN),
    width: Math.max(SMALLEST.width, width + 2 * MARGIN),
    height: Math.max(SMALLEST.height, height + 2 * MARGIN),
  };
}
