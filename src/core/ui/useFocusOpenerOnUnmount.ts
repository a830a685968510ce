import { useLayoutEffect } from 'react';
import { takeLostFocus } from './takeLostFocus.ts';

/**
 * When this part of the page closes, returns the focus to the element that had it before, usually the button that
 * opened it.
 */
export function useFocusOpenerOnUnmount() {
  useLayoutEffect(() => {
    const opener = document.activeElement;
    return () => {
      // Delayed until this part has been removed and the focus is lost, unless another element has taken it.
      queueMicrotask(() => {
        if (opener instanceof HTMLElement && opener.isConnected) takeLostFocus(opener);
      });
    };
  }, []);
}
