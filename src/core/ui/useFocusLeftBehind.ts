import { useLayoutEffect, useRef } from 'react';

/** Whoever is on something that goes away, mostly by his own press, goes on at the place that held it. */
export function useFocusLeftBehind<Element extends HTMLElement>() {
  const element = useRef<Element>(null);
  useLayoutEffect(() => {
    const shown = element.current;
    const place = shown?.parentElement;
    return () => {
      if (!place || !shown.contains(document.activeElement)) return;
      place.tabIndex = -1;
      place.focus({ preventScroll: true });
    };
  }, []);
  return element;
}
