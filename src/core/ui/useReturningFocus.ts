import { type RefObject, useLayoutEffect } from 'react';

/** Returns the focus to the element that had it before this part of the page became unreachable. */
export function useReturningFocus(content: RefObject<HTMLElement | null>, isAway: boolean) {
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (!isAway || !(focused instanceof HTMLElement) || !content.current?.contains(focused)) return;
    return () => {
      if (focused.isConnected && document.activeElement === document.body) focused.focus();
    };
  }, [content, isAway]);
}
