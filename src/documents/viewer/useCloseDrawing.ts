import { type RefObject, useEffect } from 'react';
import type { Rectangle } from '../../core/contracts/pageGeometry.ts';
import type { PagePicture } from '../../core/pdf/usePageDrawing.ts';

/**
 * If the pixel budget makes a page coarse, draws the visible part again in more detail, in a layer above the page.
 */
export function useCloseDrawing(
  layer: RefObject<HTMLElement | null>,
  picture: PagePicture | undefined,
  part: Rectangle | undefined,
) {
  const { page, view } = picture ?? {};
  const rotation = view?.rotation;
  // biome-ignore lint/correctness/useExhaustiveDependencies: removes the drawing when page or rotation change
  useEffect(() => () => layer.current?.replaceChildren(), [layer, page, rotation]);

  useEffect(() => {
    const shown = layer.current;
    if (!picture || !part || !shown) return undefined;
    const { sheet } = picture;
    const canvas = document.createElement('canvas');
    const drawing = picture.page.draw(canvas, picture.view, picture.pixelBudget, part);
    // In percent of the page, so that the drawing stays in place while the page is zoomed.
    canvas.style.left = `${(part.x / sheet.width) * 100}%`;
    canvas.style.top = `${(part.y / sheet.height) * 100}%`;
    canvas.style.width = `${(part.width / sheet.width) * 100}%`;
    canvas.style.height = `${(part.height / sheet.height) * 100}%`;
    drawing.isDrawn.then(
      (isWhole) => isWhole && shown.replaceChildren(canvas),
      () => undefined, // The coarse drawing of the page is still visible.
    );
    return () => drawing.cancel();
  }, [layer, picture, part]);
}
