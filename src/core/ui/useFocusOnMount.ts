import { type RefObject, useEffect, useRef } from 'react';
import { useFocusOpenerOnUnmount } from './useFocusOpenerOnUnmount.ts';

/**
 * Focuses a part of the page that the user has opened, and scrolls to it. The focus returns to the opener when it
 * closes.
 */
export function useFocusOnMount<Element extends HTMLElement>(known?: RefObject<Element | null>) {
  const own = useRef<Element>(null);
  const target = known ?? own;
  useFocusOpenerOnUnmount();
  useEffect(() => {
    const opened = target.current;
    opened?.focus();
    if (opened && !isAtTop(opened)) opened.scrollIntoView();
  }, [target]);
  return target;
}

/**
 * Whether the part starts in the upper half of the screen, so that the content below is visible. Focusing doesn't
 * ensure that: it shows the middle of a part that is taller than the screen.
 */
function isAtTop(opened: HTMLElement): boolean {
  const { top } = opened.getBoundingClientRect();
  const barsHeight = Number.parseFloat(getComputedStyle(document.documentElement).scrollPaddingTop);
  return top >= barsHeight && top <= innerHeight / 2;
}
