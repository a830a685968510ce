/** A page that nobody sees paints nothing. */
const LONGEST_WAIT_MS = 100;

/** Done when what has been drawn is on the glass. */
export function nextPaint(): Promise<void> {
  return new Promise((resolve) => {
    const giveUp = setTimeout(resolve, LONGEST_WAIT_MS);
    requestAnimationFrame(() => {
      clearTimeout(giveUp);
      setTimeout(resolve);
    });
  });
}
