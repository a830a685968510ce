import type { ImportRegion } from '../../core/contracts/importModel.ts';
import { pageRectToViewport, type Rectangle, transformRectangle } from '../../core/contracts/pageGeometry.ts';
import type { PageSheet } from '../../core/pdf/openPdf.ts';

/** The frame stands away from what it shows. */
const MARGIN = 6;
const SMALLEST = { width: 24, height: 18 };

/** The frame around a region of the page, in pixels of the sheet as it is shown, at whatever zoom and turn. */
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
