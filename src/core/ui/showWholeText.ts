import type { FocusEvent } from 'react';

/**
 * Scrolls a focused text area into view. Browsers only do that for the line of the caret, so the bar at the bottom
 * could cover the rest.
 */
export function showWholeText({ target }: FocusEvent): void {
  if (target instanceof HTMLTextAreaElement) target.scrollIntoView({ block: 'nearest' });
}
