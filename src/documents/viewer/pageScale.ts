/** Fitted to the width of the page area, or as a whole page; else the zoom as it was set. */
export type FitMode = 'WIDTH' | 'PAGE' | 'CUSTOM';

interface Size {
  readonly width: number;
  readonly height: number;
}

const ZOOM_STEP = 1.25;
const FIT_HEIGHT = 650;
/** Paper stands away from the edges of its area. */
export const PAGE_MARGIN = 12;

/** The scale that a page of this natural size is shown at, in an area of this width. */
export function choosePageScale(fit: FitMode, zoom: number, page: Size, areaWidth: number): number {
  const widthScale = Math.max(100, areaWidth - 2 * PAGE_MARGIN) / page.width;
  switch (fit) {
    case 'WIDTH':
      return limitScale(widthScale);
    case 'PAGE':
      return limitScale(Math.min(widthScale, FIT_HEIGHT / page.height));
    case 'CUSTOM':
      return limitScale(zoom || 1);
  }
}

export function stepScale(scale: number, direction: 1 | -1): number {
  return limitScale((scale || 1) * ZOOM_STEP ** direction);
}

function limitScale(scale: number): number {
  return Math.min(20, Math.max(0.000001, scale));
}
