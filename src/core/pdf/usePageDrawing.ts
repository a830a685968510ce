import { type RefObject, useEffect, useRef, useState } from 'react';
import { ApiError } from '../api/ApiError.ts';
import type { PageSheet, PageView, PdfPage } from './openPdf.ts';
import { startVisibleTimeout } from './startVisibleTimeout.ts';

const DRAW_TIMEOUT_MS = 20_000;

/** A page as it is to be drawn. Another object is another drawing. */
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

/** Draws the picture on the canvas, one at a time. */
export function usePageDrawing(canvas: RefObject<HTMLCanvasElement | null>, picture?: PagePicture) {
  const [outcome, setOutcome] = useState<Outcome>();
  const standing = useRef<PagePicture>(undefined);

  useEffect(() => {
    const shown = canvas.current;
    if (!picture || !shown) return undefined;
    const wanted = picture;
    // The same page at another size stays in sight, stretched, until it is drawn anew.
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
    /** Whether a picture is missing on the page. */
    isIncomplete: outcome?.isIncomplete === true && outcome.picture.page === picture?.page,
    error: isSettled ? outcome.error : undefined,
  };
}

/** Whether the two differ in size at most. */
export function isSameSide(one: PagePicture, other: PagePicture): boolean {
  return one.page === other.page && one.view.rotation === other.view.rotation;
}

function copyCanvas(from: HTMLCanvasElement, to: HTMLCanvasElement): void {
  to.width = from.width;
  to.height = from.height;
  to.getContext('2d')?.drawImage(from, 0, 0);
}
