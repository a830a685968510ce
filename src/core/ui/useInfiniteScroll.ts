import { type RefCallback, useCallback, useState } from 'react';

const STEP = 20;

/**
 * Returns how many rows of a long list to render, and the ref for an element after the last row. The number grows
 * while the user scrolls, and starts again if `list` changes, for example with the filter.
 */
export function useInfiniteScroll(list: string): readonly [number, RefCallback<HTMLElement>] {
  const [grown, setGrown] = useState({ list, count: STEP });
  const count = grown.list === list ? grown.count : STEP;
  // A new callback for each count, so that the end is checked again if it is still in sight.
  const watchEnd = useCallback(
    (end: HTMLElement | null) => {
      if (!end) return undefined;
      const observer = new IntersectionObserver(
        (entries) => {
          if (entries.some(({ isIntersecting }) => isIntersecting)) setGrown({ list, count: count + STEP });
        },
        { root: document, rootMargin: '600px' },
      );
      observer.observe(end);
      return () => observer.disconnect();
    },
    [list, count],
  );
  return [count, watchEnd];
}
