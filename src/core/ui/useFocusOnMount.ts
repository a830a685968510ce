import { type RefObject, useEffect, useRef } from 'react';
import { useFocusOpenerOnUnmount } from './useFocusOpenerOnUnmount.ts';

/** Brings a part of the page that a tap has opened into view and takes the focus there; closing it leads back. */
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

/** What belongs to it comes below; and of what is taller than the screen, the focus shows the middle. */
function isAtTop(opened: HTMLElement): boolean {
  const { top } = opened.getBoundingClientRect();
  const barsHeight = Number.parseFloat(getComputedStyle(document.documentElement).scrollPaddingTop);
  return top >= barsHeight && top <= innerHeight / 2;
}
