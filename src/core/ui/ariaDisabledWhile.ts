import type { MouseEvent } from 'react';

/**
 * For a button or box that was just pressed, after its own properties: it does nothing more for now, but keeps the focus,
 * which `disabled` would take away.
 */
export function ariaDisabledWhile(isHeld: boolean) {
  return isHeld ? ({ 'aria-disabled': true, onClick: doNothing } as const) : undefined;
}

/** A form isn't sent, a box not ticked. */
function doNothing(event: MouseEvent): void {
  event.preventDefault();
}
