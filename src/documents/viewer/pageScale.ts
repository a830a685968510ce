/** Fits the page to the width of its area, or as a whole. CUSTOM keeps the zoom that the user has set. */
export type FitMode = 'WIDTH' | 'PAGE' | 'CUSTOM';

interface Size {
  readonly width: number;
  readonly height: number;
}

const ZOOM_STEP = 1.25;
const FIT_HEIGHT = 650;
/** The space between a page and the edges of its area. Must match the padding of `.pdf-area` in viewer.css. */
export const PAGE_MARGIN = 12;

/** Returns the scale for a page. `page` is its size at scale 1. */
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
