/** Limits the wait, since a hidden page isn't painted. */
const LONGEST_WAIT_MS = 100;

/** Resolves when the latest changes have been painted on the screen. */
export function nextPaint(): Promise<void> {
  return new Promise((resolve) => {
    const giveUp = setTimeout(resolve, LONGEST_WAIT_MS);
    requestAnimationFrame(() => {
      clearTimeout(giveUp);
      setTimeout(resolve);
    });
  });
}
