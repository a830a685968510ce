import { type RefObject, useEffect } from 'react';
import type { Rectangle } from '../../core/contracts/pageGeometry.ts';
import type { PagePicture } from '../../core/pdf/usePageDrawing.ts';

/** Where the pixel budget makes a page coarse, draws the part of it that is in sight once more, into a layer over it. */
export function useCloseDrawing(
  layer: RefObject<HTMLElement | null>,
  picture: PagePicture | undefined,
  part: Rectangle | undefined,
) {
  const { page, view } = picture ?? {};
  const rotation = view?.rotation;
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was drawn of another side must not lie over this one
  useEffect(() => () => layer.current?.replaceChildren(), [layer, page, rotation]);

  useEffect(() => {
    const shown = layer.current;
    if (!picture || !part || !shown) return undefined;
    const { sheet } = picture;
    const canvas = document.createElement('canvas');
    const drawing = picture.page.draw(canvas, picture.view, picture.pixelBudget, part);
    // In shares of the page, so that it stays in its place while the page grows.
    canvas.style.left = `${(part.x / sheet.width) * 100}%`;
    canvas.style.top = `${(part.y / sheet.height) * 100}%`;
    canvas.style.width = `${(part.width / sheet.width) * 100}%`;
    canvas.style.height = `${(part.height / sheet.height) * 100}%`;
    drawing.isDrawn.then(
      (isWhole) => isWhole && shown.replaceChildren(canvas),
      () => undefined, // The page itself stands, only coarser.
    );
    return () => drawing.cancel();
  }, [layer, picture, part]);
}
