import { useEffect, useRef } from 'react';

/**
 * For the part of a page in which an answer comes above its buttons, and pushes them behind the bar at the bottom: shows all
 * of it, and of a longer one the beginning.
 */
export function useScrollIntoView(answer: object | undefined) {
  const part = useRef<HTMLElement>(null);
  useEffect(() => {
    if (answer) void part.current?.scrollIntoView({ block: 'nearest' });
  }, [answer]);
  return part;
}
