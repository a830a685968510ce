import { useEffect, useRef } from 'react';

/**
 * Returns the ref for an element at the top of new content. It gets the focus when `shown` changes, so that users
 * of a keyboard or screen reader continue there.
 */
export function useFocusOnChange<Element extends HTMLElement>(shown: string | number) {
  const target = useRef<Element>(null);
  const lastShown = useRef(shown);
  useEffect(() => {
    if (lastShown.current === shown) return;
    lastShown.current = shown;
    target.current?.focus();
  }, [shown]);
  return target;
}
