import { startTransition, useEffect, useState } from 'react';
import { nextPaint } from '../platform/nextPaint.ts';

/**
 * Returns the value, but passes on each change only after everything else that changed with it has been painted.
 * For values that are slow to render.
 */
export function useAfterPaint<Value extends object | null>(value: Value): Value {
  const [shown, setShown] = useState(value);
  useEffect(() => {
    let isLatest = true;
    void nextPaint().then(() => {
      if (isLatest) startTransition(() => setShown(value));
    });
    return () => {
      isLatest = false;
    };
  }, [value]);
  return shown;
}
