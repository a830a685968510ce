import { useEffect, useRef } from 'react';
import { ignoreSecondTap } from '../core/ui/ignoreSecondTap.ts';

/**
 * Scrolls a part of the page into view when an answer has appeared above its buttons, since these may have moved
 * behind the navigation at the bottom. If the part is taller than the screen, its beginning is shown.
 */
export function useScrollIntoView(answer: object | undefined) {
  const part = useRef<HTMLElement>(null);
  useEffect(() => {
    if (!answer) return;
    part.current?.scrollIntoView({ block: 'nearest' });
    ignoreSecondTap();
  }, [answer]);
  return part;
}
