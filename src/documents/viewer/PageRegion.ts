import type { Rectangle } from '../../core/contracts/pageGeometry.ts';

/** A rectangle on a page, in shares of its size. */
export interface PlacedRectangle extends Rectangle {
  readonly pageNumber: number;
}

/** One that the viewer draws over the page. */
export interface PageRegion extends PlacedRectangle {
  readonly id: string;
  readonly note?: string | null | undefined;
}
