import { useLayoutEffect, useRef } from 'react';

/** Returns a ref to the latest value, for a request that is still running when the value changes. */
export function useLatest<Value>(value: Value) {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
