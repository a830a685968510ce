// Generous, since taps with gloves are slow and scattered.
const SECOND_TAP_MS = 500;
const SECOND_TAP_PX = 48;

/**
 * Follows the taps on an open dialog. Call the returned function when the dialog closes: if that was due to the first
 * tap of a double tap, the second one then doesn't hit the page behind the dialog.
 */
export function watchDoubleTap(): () => void {
  let lastTouch: PointerEvent | undefined;
  let isSecondTouch = false;

  function follow(event: PointerEvent): void {
    const touch = event.pointerType === 'touch' ? event : undefined;
    isSecondTouch = touch !== undefined && lastTouch !== undefined && isNear(lastTouch, touch);
    lastTouch = touch;
  }

  function ignoreSecond(event: MouseEvent): void {
    // iPhones and iPads report each tap as the first one. Clicks by scripts or with the keyboard have the detail 0.
    if (event.detail > 1 || (event.detail === 1 && isSecondTouch)) {
      event.preventDefault();
      event.stopPropagation();
    } else if (event.detail === 1) {
      stop(); // The first click of a new tap has nothing to do with the dialog.
    }
  }

  function stop(): void {
    window.removeEventListener('pointerdown', follow, true);
    window.removeEventListener('click', ignoreSecond, true);
  }

  window.addEventListener('pointerdown', follow, true);
  return () => {
    window.addEventListener('click', ignoreSecond, true);
    setTimeout(stop, SECOND_TAP_MS);
  };
}

function isNear(first: PointerEvent, second: PointerEvent): boolean {
  const distance = Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY);
  return second.timeStamp - first.timeStamp < SECOND_TAP_MS && distance < SECOND_TAP_PX;
}
