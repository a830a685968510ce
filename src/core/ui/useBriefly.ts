import { useEffect, useState } from 'react';

const timeoutMs = 300;

/** Whether to wait for what is still on its way: for a moment, but not longer. */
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
