import { type RefObject, useEffect, useRef, useState } from 'react';
import { ApiError } from '../api/ApiError.ts';
import type { PageSheet, PageView, PdfPage } from './openPdf.ts';
import { startVisibleTimeout } from './startVisibleTimeout.ts';

const DRAW_TIMEOUT_MS = 20_000;

/** A page as it should be drawn. Each new object starts a new drawing. */
export interface PagePicture {
  readonly page: PdfPage;
  readonly view: PageView;
  readonly sheet: PageSheet;
  readonly pixelBudget: number;
}

interface Outcome {
  readonly picture: PagePicture;
  readonly isIncomplete: boolean;
  readonly error?: ApiError;
}

/** Draws the page on the canvas. A new picture cancels the previous drawing. */
export function usePageDrawing(canvas: RefObject<HTMLCanvasElement | null>, picture?: PagePicture) {
  const [outcome, setOutcome] = useState<Outcome>();
  const standing = useRef<PagePicture>(undefined);

  useEffect(() => {
    const shown = canvas.current;
    if (!picture || !shown) return undefined;
    const wanted = picture;
    // If only the size changes, the old drawing stays visible, stretched, until the new one is ready.
    const isRedrawn = standing.current !== undefined && isSameSide(standing.current, picture);
    const target = isRedrawn ? document.createElement('canvas') : shown;
    if (!isRedrawn) standing.current = undefined;

    const drawing = picture.page.draw(target, picture.view, picture.pixelBudget);
    let isOver = false;
    const stopTimeout = startVisibleTimeout(DRAW_TIMEOUT_MS, () => end('PDF_RENDER_TIMEOUT'));
    function leave() {
      isOver = true;
      stopTimeout();
      drawing.cancel();
    }
    function end(errorCode?: string) {
      if (isOver) return;
      leave();
      setOutcome({
        picture: wanted,
        isIncomplete: wanted.page.isIncomplete(),
        ...(errorCode && { error: new ApiError(422, errorCode) }),
      });
    }
    drawing.isDrawn.then(
      (isWhole) => {
        if (isOver || !isWhole) return;
        if (isRedrawn) copyCanvas(target, shown);
        standing.current = picture;
        end();
      },
      () => end('PDF_VIEW_FAILED'),
    );
    return leave;
  }, [canvas, picture]);

  const isSettled = picture !== undefined && outcome?.picture === picture;
  return {
    isDrawing: picture !== undefined && !isSettled,
    isDrawn: isSettled && outcome.error === undefined,
    /** Whether an image is missing on the page. */
    isIncomplete: outcome?.isIncomplete === true && outcome.picture.page === picture?.page,
    error: isSettled ? outcome.error : undefined,
  };
}

/** Whether two pictures show the same page with the same rotation. Their sizes may differ. */
export function isSameSide(one: PagePicture, other: PagePicture): boolean {
  return one.page === other.page && one.view.rotation === other.view.rotation;
}

function copyCanvas(from: HTMLCanvasElement, to: HTMLCanvasElement): void {
  to.width = from.width;
  to.height = from.height;
  to.getContext('2d')?.drawImage(from, 0, 0);
}
