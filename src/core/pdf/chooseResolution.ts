interface Size {
  readonly width: number;
  readonly height: number;
}

/** Returns the device pixels per CSS pixel, but two at most: more make no visible difference. */
export function displayRatio(): number {
  return Math.min(2, globalThis.devicePixelRatio || 1);
}

/**
 * Returns how many pixels of a canvas to use per CSS pixel, in each direction, within the budget for the whole
 * canvas.
 */
export function chooseResolution(
  { width, height }: Size,
  pixelBudget: number,
  ratio = displayRatio(),
): number {
  return Math.min(ratio, Math.sqrt(pixelBudget / (width * height)));
}

/** Whether the pixel budget makes a drawing visibly coarser than the display could show it. */
export function isResolutionLimited(size: Size, pixelBudget: number, ratio = displayRatio()): boolean {
  return chooseResolution(size, pixelBudget, ratio) < 0.99 * ratio;
}
