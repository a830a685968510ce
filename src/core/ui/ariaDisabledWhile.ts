import type { MouseEvent } from 'react';

/**
 * Props for a button or checkbox that was just clicked. It ignores further clicks but keeps the focus, which
 * `disabled` would remove. Spread them after the element's other props.
 */
export function ariaDisabledWhile(isHeld: boolean) {
  return isHeld ? ({ 'aria-disabled': true, onClick: doNothing } as const) : undefined;
}

/** Prevents a button from submitting its form, and a checkbox from changing. */
function doNothing(event: MouseEvent): void {
  event.preventDefault();
}
