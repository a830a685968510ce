import { ignoreSecondTap } from './ignoreSecondTap.ts';
import { takeLostFocus } from './takeLostFocus.ts';

/**
 * The `ref` for an element that disappears after a click inside it, such as a row that the user removes. Moves the
 * focus to the list around the element or, if the list has disappeared as well, to the section around the list.
 */
export function focusParentOnUnmount(element: HTMLElement | null) {
  return () => {
    ignoreSecondTap(); // The next row moves up under the finger.
    if (document.activeElement === document.body) return;
    const places = [element?.parentElement, element?.parentElement?.closest('section')];
    // A dialog that closes together with the row first returns the focus to the row.
    queueMicrotask(() => {
      const place = places.find((left) => left?.isConnected);
      if (!place || document.activeElement !== document.body) return;
      place.tabIndex = -1;
      takeLostFocus(place);
    });
  };
}
