import { useEffect, useRef } from 'react';

/** Returns a ref to whether the component is mounted. `onGone` runs once it no longer is. */
export function useIsShown(onGone?: () => void) {
  const isShown = useRef(false);
  const latest = useRef(onGone);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
      latest.current?.();
    };
  }, []);
  return isShown;
}
