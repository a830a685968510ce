import { startTransition, useEffect, useState } from 'react';
import { nextPaint } from '../../core/platform/nextPaint.ts';

/** More than any screen shows. */
const FIRST = 10;
const STEP = 20;

/**
 * How many rows of a long list are drawn: the first at once, the others by and by once those are on the glass, so that the
 * browser's search finds them all. A tap goes before them.
 */
export function useFollowingRows(total: number): number {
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
