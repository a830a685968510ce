/** For a part that replaces what had the focus: whoever listens or uses the keys goes on here. */
export function takeLostFocus(element: HTMLElement | null, options?: FocusOptions): void {
  if (document.activeElement === document.body) element?.focus(options);
}
