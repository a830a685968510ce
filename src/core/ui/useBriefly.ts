import { useEffect, useState } from 'react';

const timeoutMs = 300;

/**
 * Whether to wait for something that is still loading. Turns false after a short time, even if it is still loading.
 */
export function useBriefly(isOnItsWay: boolean): boolean {
  const [isOver, setIsOver] = useState(false);
  useEffect(() => {
    if (!isOnItsWay) return;
    const timer = setTimeout(setIsOver, timeoutMs, true);
    return () => {
      clearTimeout(timer);
      setIsOver(false);
    };
  }, [isOnItsWay]);
  return isOnItsWay && !isOver;
}
