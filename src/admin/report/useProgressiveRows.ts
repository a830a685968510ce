import { startTransition, useEffect, useState } from 'react';
import { nextPaint } from '../../core/platform/nextPaint.ts';

/** As many rows as fit on a screen. */
const FIRST = 6;
const STEP = 12;

/**
 * Returns how many rows of a long list to render: first a screenful, then more after each paint. In the end all
 * rows are there, so that the browser's search finds them. Taps are handled before the additional rows.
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
