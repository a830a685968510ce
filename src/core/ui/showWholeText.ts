import type { FocusEvent } from 'react';

/** Browsers bring only the caret's line into view: the bar at the bottom could cover the rest of the field. */
export function showWholeText({ target }: FocusEvent): void {
  if (target instanceof HTMLTextAreaElement) target.scrollIntoView({ block: 'nearest' });
}
