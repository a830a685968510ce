import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { pageRectToViewport, type Rectangle, viewportRectToPage } from '../../core/contracts/pageGeometry.ts';
import type { PagePicture } from '../../core/pdf/usePageDrawing.ts';
import type { PageRegion } from './PageRegion.ts';
import { type PdfViewState, storePdfViewState } from './pdfViewState.ts';

const REST_MS = 200;

interface Options {
  readonly documentId: string;
  readonly area: RefObject<HTMLElement | null>;
  readonly paper: RefObject<HTMLElement | null>;
  readonly stored: PdfViewState;
  readonly picture: PagePicture | undefined;
  readonly focusedRegion: PageRegion | null;
  /** Reports the width that is available for pages. Not called while the viewer is hidden. */
  readonly onWidth: (width: number) => void;
}

interface VisiblePart {
  readonly picture: PagePicture;
  readonly part: Rectangle;
}

/**
 * Restores the stored scroll position, keeps the centre when the page is zoomed or rotated, and centres each
 * focused region once. When scrolling has stopped, stores the view and returns the visible part of the page.
 */
export function usePagePlace(options: Options): Rectangle | undefined {
  const { documentId, area, paper, stored, picture, focusedRegion, onWidth } = options;
  const [visible, setVisible] = useState<VisiblePart>();
  const known = useRef<PdfViewState>(undefined);
  const middle = useRef<Rectangle>(undefined);
  const centred = useRef<PageRegion>(undefined);
  const restTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const findPlace = useEffectEvent(() => {
    const [frame, sheet] = [area.current, paper.current];
    if (!picture || !frame || !sheet || frame.clientWidth === 0) return;
    const { number } = picture.page;
    const { page, left, top } = known.current ?? stored;
    if (page !== number) frame.scrollTo(0, 0);
    else if (!known.current) frame.scrollTo(left, top);
    else if (middle.current) centre(frame, sheet, picture, middle.current);
    if (focusedRegion && focusedRegion !== centred.current && focusedRegion.pageNumber === number) {
      centre(frame, sheet, picture, focusedRegion);
      centred.current = focusedRegion;
    }
    rememberPlace();
  });

  const rememberPlace = useEffectEvent(() => {
    const [frame, sheet] = [area.current, paper.current];
    if (!picture || !frame || !sheet || frame.clientWidth === 0) return;
    const { page, view } = picture;
    known.current = { page: page.number, ...view, left: frame.scrollLeft, top: frame.scrollTop };
    middle.current = middleOf(frame, sheet, picture);
    clearTimeout(restTimer.current);
    restTimer.current = setTimeout(rest, REST_MS);
  });

  const rest = useEffectEvent(() => {
    if (known.current) storePdfViewState(documentId, known.current);
    const [frame, sheet] = [area.current, paper.current];
    if (picture && frame && sheet) setVisible({ picture, part: visiblePartOf(frame, sheet, picture) });
  });

  useLayoutEffect(() => {
    const frame = area.current;
    if (!frame) return undefined;
    let isHidden = true;
    const measure = () => {
      const wasHidden = isHidden;
      isHidden = frame.clientWidth === 0;
      if (isHidden) return;
      onWidth(frame.clientWidth);
      if (wasHidden) findPlace();
    };
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(frame);
    return () => sizes.disconnect();
  }, [area, onWidth]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new picture or region needs a new scroll position
  useLayoutEffect(() => findPlace(), [picture, focusedRegion]);

  useEffect(() => {
    const frame = area.current;
    frame?.addEventListener('scroll', rememberPlace, { passive: true });
    return () => {
      frame?.removeEventListener('scroll', rememberPlace);
      clearTimeout(restTimer.current);
      if (known.current) storePdfViewState(documentId, known.current);
    };
  }, [area, documentId]);

  return visible?.picture === picture ? visible?.part : undefined;
}

function centre(frame: HTMLElement, sheet: HTMLElement, { sheet: page }: PagePicture, rectangle: Rectangle) {
  const { x, y, width, height } = pageRectToViewport(rectangle, page.pageBox, page.transform);
  frame.scrollTo(
    sheet.offsetLeft + x + width / 2 - frame.clientWidth / 2,
    sheet.offsetTop + y + height / 2 - frame.clientHeight / 2,
  );
}

/** Returns the point of the page that is at the centre of the area, as a rectangle without a size. */
function middleOf(frame: HTMLElement, sheet: HTMLElement, { sheet: page }: PagePicture): Rectangle {
  const point = {
    x: frame.scrollLeft + frame.clientWidth / 2 - sheet.offsetLeft,
    y: frame.scrollTop + frame.clientHeight / 2 - sheet.offsetTop,
    width: 0,
    height: 0,
  };
  return viewportRectToPage(point, page.pageBox, page.transform);
}

/** Returns the part of the page that is visible in the area, in pixels of the sheet. */
export function visiblePartOf(
  frame: HTMLElement,
  sheet: HTMLElement,
  { sheet: page }: PagePicture,
): Rectangle {
  const left = Math.max(0, frame.scrollLeft - sheet.offsetLeft);
  const top = Math.max(0, frame.scrollTop - sheet.offsetTop);
  const right = Math.min(page.width, frame.scrollLeft + frame.clientWidth - sheet.offsetLeft);
  const bottom = Math.min(page.height, frame.scrollTop + frame.clientHeight - sheet.offsetTop);
  return { x: left, y: top, width: right - left, height: bottom - top };
}
