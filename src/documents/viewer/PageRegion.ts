import type { Rectangle } from '../../core/contracts/pageGeometry.ts';

/** A rectangle on a page, in fractions of the page's size. */
export interface PlacedRectangle extends Rectangle {
  readonly pageNumber: number;
}

/** A rectangle that the viewer marks on the page. */
export interface PageRegion extends PlacedRectangle {
  readonly id: string;
  readonly note?: string | null | undefined;
}
