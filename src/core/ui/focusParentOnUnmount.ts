import { takeLostFocus } from './takeLostFocus.ts';

/**
 * The `ref` of what goes away by a press inside it, such as a row that is removed: whoever pressed goes on in the list that
 * held it, or in the section around an emptied list.
 */
export function focusParentOnUnmount(element: HTMLElement | null) {
  return () => {
    if (document.activeElement === document.body) return;
    const places = [element?.parentElement, element?.parentElement?.closest('section')];
    // A question that goes with the row gives the focus back to the row first.
    queueMicrotask(() => {
      const place = places.find((left) => left?.isConnected);
      if (!place || document.activeElement !== document.body) return;
      place.tabIndex = -1;
      takeLostFocus(place);
    });
  };
}
