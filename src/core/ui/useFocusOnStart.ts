import { useEffect, useRef } from 'react';

/** Brings a part of the page that a tap has opened into view and takes the focus there; closing it leads back. */
export function useFocusOnStart<Element extends HTMLElement>() {
  const target = useRef<Element>(null);
  useEffect(() => {
    const opener = document.activeElement;
    const opened = target.current;
    opened?.focus();
    // What belongs to it comes below.
    if (opened && opened.getBoundingClientRect().top > innerHeight / 2) opened.scrollIntoView();
    return () => {
      const isLost = document.activeElement === document.body;
      if (isLost && opener instanceof HTMLElement && opener.isConnected) opener.focus();
    };
  }, []);
  return target;
}
