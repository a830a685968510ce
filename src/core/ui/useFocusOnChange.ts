import { useEffect, useRef } from 'react';

/** Whoever listens or uses the keys goes on at the top of what has come. */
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
