import { useLayoutEffect } from 'react';
import { takeLostFocus } from './takeLostFocus.ts';

/** Whoever closes this part of the page, mostly by what he presses in it, goes on at what he had opened it by. */
export function useFocusOpenerOnUnmount() {
  useLayoutEffect(() => {
    const opener = document.activeElement;
    return () => {
      // By then this part is gone, and the focus with it; unless something has taken its place.
      queueMicrotask(() => {
        if (opener instanceof HTMLElement && opener.isConnected) takeLostFocus(opener);
      });
    };
  }, []);
}
