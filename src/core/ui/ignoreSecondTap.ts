// Generous, since taps with gloves are slow and scattered.
const SECOND_TAP_MS = 500;
const SECOND_TAP_PX = 48;

interface Tap {
  readonly pointer: PointerEvent;
  /** Touch browsers move the click of an inaccurate finger to the nearest control, but not its pointer events. */
  readonly click: MouseEvent;
  readonly control: Element;
  /** When the user tapped, or when something else appeared there later. */
  readonly time: number;
}

let pointer: PointerEvent | undefined;
/** The last tap that wasn't ignored. */
let lastTap: Tap | undefined;

/**
 * The second tap of a double tap is ignored if the tapped control is no longer under the finger, for example because a
 * link has opened another page. Call this if something may appear there later, such as a dialog that had to wait for
 * the server: the time in which a tap counts as the second one then starts again.
 */
export function ignoreSecondTap(): void {
  if (lastTap) lastTap = { ...lastTap, time: performance.now() };
}

function follow(event: PointerEvent): void {
  pointer = event;
}

function filter(event: MouseEvent): void {
  // Clicks by scripts or with the keyboard have the detail 0.
  if (event.detail === 0 || !pointer || !(event.target instanceof Element)) return;
  if (
    lastTap &&
    isSecond(event, lastTap.pointer, pointer) &&
    isReplaced(lastTap, event.target, pointer.timeStamp)
  ) {
    event.preventDefault();
    event.stopPropagation();
  } else if (event.type === 'click') {
    const control = event.target.closest('a, button, label, summary') ?? event.target;
    lastTap = { pointer, click: event, control, time: pointer.timeStamp };
  }
}

function isSecond({ detail }: MouseEvent, first: PointerEvent, second: PointerEvent): boolean {
  if (second.pointerType === 'mouse') return detail > 1;
  // iPhones and iPads report each tap as the first one.
  return Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) < SECOND_TAP_PX;
}

/** Whether something else is under the finger, and the user can't have read it yet. */
function isReplaced({ click, control, time }: Tap, target: Element, now: number): boolean {
  const underFinger = [target, document.elementFromPoint(click.clientX, click.clientY)];
  return now - time < SECOND_TAP_MS && !underFinger.some((element) => control.contains(element));
}

// The tap that opens a dialog comes before the dialog. Unit tests in Node.js have no window.
globalThis.window?.addEventListener('pointerdown', follow, true);
// Fields get the focus, and selects open, before the click.
globalThis.window?.addEventListener('mousedown', filter, true);
globalThis.window?.addEventListener('click', filter, true);
