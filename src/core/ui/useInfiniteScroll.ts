import { type RefCallback, useCallback, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';

const STEP = 20;

/** How many rows lists had grown to, by `visit` and `list`. Lost on reload, as the data that fills them is. */
const counts = new Map<string, number>();

/**
 * Returns how many rows of a long list to render, and the ref for an element after the last row. The number grows
 * while the user scrolls, and starts again if `list` changes, for example with the filter. With `visit`, the key of
 * the location, Back restores the number, so that the former scroll position exists again.
 */
export function useInfiniteScroll(list: string, visit?: string): readonly [number, RefCallback<HTMLElement>] {
  const place = `${visit} ${list}`;
  const [grown, setGrown] = useState({ list, count: (visit && counts.get(place)) || STEP });
  const count = grown.list === list ? grown.count : STEP;
  useEffect(() => {
    if (visit && count > STEP) counts.set(place, count);
  }, [visit, place, count]);
  // A new callback for each count, so that the end is checked again if it is still in sight.
  const watchEnd = useCallback(
    (end: HTMLElement | null) => {
      if (!end) return undefined;
      const observer = new IntersectionObserver(
        (entries) => {
          if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
          keepFocusInView(() => setGrown({ list, count: count + STEP }));
        },
        { root: document, rootMargin: '600px' },
      );
      observer.observe(end);
      return () => observer.disconnect();
    },
    [list, count],
  );
  return [useIsPrinting() ? Number.POSITIVE_INFINITY : count, watchEnd];
}

function useIsPrinting(): boolean {
  const [isPrinting, setIsPrinting] = useState(false);
  useEffect(() => {
    // Synchronous, since the browser prints what the page contains after this event.
    const follow = ({ type }: Event) => flushSync(() => setIsPrinting(type === 'beforeprint'));
    addEventListener('beforeprint', follow);
    addEventListener('afterprint', follow);
    return () => {
      removeEventListener('beforeprint', follow);
      removeEventListener('afterprint', follow);
    };
  }, []);
  return isPrinting;
}

/** The new rows would push the focused element out of view if it is below the list. */
function keepFocusInView(grow: () => void): void {
  const focused = document.activeElement;
  const wasInView = isInView(focused);
  flushSync(grow);
  if (wasInView && !isInView(focused)) focused?.scrollIntoView({ block: 'nearest' });
}

function isInView(element: Element | null): boolean {
  if (!element) return false;
  const { top, bottom } = element.getBoundingClientRect();
  return bottom > 0 && top < innerHeight;
}
