import { startTransition, useEffect, useState } from 'react';
import { nextPaint } from '../../core/platform/nextPaint.ts';

/** As many as a screen shows. */
const FIRST = 6;
const STEP = 12;

/**
 * How many rows of a long list are drawn: the first at once, the others by and by once those are on the glass, so that the
 * browser's search finds them all. A tap goes before them.
 */
export function useProgressiveRows(total: number): number {
  const [count, setCount] = useState(FIRST);
  useEffect(() => {
    if (count >= total) return;
    let isLatest = true;
    void nextPaint().then(() => {
      if (isLatest) startTransition(() => setCount(count + STEP));
    });
    return () => {
      isLatest = false;
    };
  }, [count, total]);
  return count;
}
