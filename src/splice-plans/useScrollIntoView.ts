import { useEffect, useRef } from 'react';

/**
 * Scrolls a part of the page into view when an answer has appeared above its buttons, since these may have moved
 * behind the navigation at the bottom. If the part is taller than the screen, its beginning is shown.
 */
export function useScrollIntoView(answer: object | undefined) {
  const part = useRef<HTMLElement>(null);
  useEffect(() => {
    if (answer) void part.current?.scrollIntoView({ block: 'nearest' });
  }, [answer]);
  return part;
}
