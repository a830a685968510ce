import { startTransition, useEffect, useState } from 'react';
import { nextPaint } from '../platform/nextPaint.ts';

/** The value, but each new one only when what else changed with it is on the glass: for what is costly to draw. */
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
