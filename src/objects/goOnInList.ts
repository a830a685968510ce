/** For whoever pressed a button that goes, or has gone, with its row: he goes on in the list, not at the page's start. */
export function goOnInList(list: HTMLElement | null): void {
  const { activeElement } = document;
  const isLost = activeElement === document.body || list?.contains(activeElement);
  if (isLost) list?.focus({ preventScroll: true });
}
