/**
 * Focuses an element that replaces the focused one, so that users of a keyboard or screen reader continue there.
 * Does nothing if something else has the focus.
 */
export function takeLostFocus(element: HTMLElement | null, options?: FocusOptions): void {
  if (document.activeElement === document.body) element?.focus(options);
}
