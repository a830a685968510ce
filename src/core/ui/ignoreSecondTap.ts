// Generous, since taps with gloves are slow and scattered.
const SECOND_TAP_MS = 500;
const SECOND_TAP_PX = 48;

let lastTap: PointerEvent | undefined;
/** The last change under the finger, with the tap before it. */
let change: { readonly time: number; readonly tap: PointerEvent | undefined } | undefined;

/**
 * Call this when something else appears where the user has just tapped, such as a dialog that opens or closes. The
 * second tap of a double tap then doesn't hit what the user hasn't read yet.
 */
export function ignoreSecondTap(): void {
  change = { time: performance.now(), tap: lastTap };
}

function follow(event: PointerEvent): void {
  lastTap = event;
}

function filter(event: MouseEvent): void {
  // Clicks by scripts or with the keyboard have the detail 0.
  if (!change || event.detail === 0) return;
  // iPhones and iPads report each tap as the first one.
  const isSecond = event.detail > 1 || isSameTouch(change.tap, lastTap);
  if (isSecond && performance.now() - change.time < SECOND_TAP_MS) {
    event.preventDefault();
    event.stopPropagation();
  } else {
    change = undefined; // Later taps have nothing to do with the change.
  }
}

function isSameTouch(first: PointerEvent | undefined, second: PointerEvent | undefined): boolean {
  if (first?.pointerType !== 'touch' || second?.pointerType !== 'touch') return false;
  return Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) < SECOND_TAP_PX;
}

// The tap that opens a dialog comes before the dialog. Unit tests in Node.js have no window.
globalThis.window?.addEventListener('pointerdown', follow, true);
globalThis.window?.addEventListener('click', filter, true);
