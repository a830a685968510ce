import { type RefObject, useLayoutEffect } from 'react';

/** Whoever was typing when this part of the page became unreachable goes on where he was. */
export function useReturningFocus(content: RefObject<HTMLElement | null>, isAway: boolean) {
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (!isAway || !(focused instanceof HTMLElement) || !content.current?.contains(focused)) return;
    return () => {
      if (focused.isConnected && document.activeElement === document.body) focused.focus();
    };
  }, [content, isAway]);
}
