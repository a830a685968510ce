interface Size {
  readonly width: number;
  readonly height: number;
}

/** More than two pixels of the device for one of the display show nothing that an eye would miss. */
export function displayRatio(): number {
  return Math.min(2, globalThis.devicePixelRatio || 1);
}

/** How many pixels of a canvas stand for one of the display, each way, when it may have this many in all. */
export function chooseResolution(
  { width, height }: Size,
  pixelBudget: number,
  ratio = displayRatio(),
): number {
  return Math.min(ratio, Math.sqrt(pixelBudget / (width * height)));
}

/** Whether what is drawn is visibly coarser than the display could show it. */
export function isResolutionLimited(size: Size, pixelBudget: number, ratio = displayRatio()): boolean {
  return chooseResolution(size, pixelBudget, ratio) < 0.99 * ratio;
}
