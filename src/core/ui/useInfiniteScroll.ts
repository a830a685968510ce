import { type RefCallback, useCallback, useState } from 'react';

const STEP = 20;

/**
 * How many rows of a long list are drawn: it grows as one scrolls. The ref belongs to an element after the last row.
 * Another `list`, by its filter, begins anew.
 */
export function useInfiniteScroll(list: string): readonly [number, RefCallback<HTMLElement>] {
  const [grown, setGrown] = useState({ list, count: STEP });
  const count = grown.list === list ? grown.count : STEP;
  // A new one for each count, so that an end that is still in sight is looked at again.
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
