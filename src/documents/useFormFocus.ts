import { useLayoutEffect, useRef } from 'react';

/**
 * For a form that opens beside a list, or in its place: the heading that gets this has the focus then, and comes into
 * sight. Whoever closes the form goes on at what he had opened it by.
 */
export function useFormFocus() {
  const heading = useRef<HTMLHeadingElement>(null);
  useLayoutEffect(() => {
    const opener = document.activeElement;
    heading.current?.focus();
    return () => {
      // By then the form is gone, and the focus with it; unless somebody has gone on elsewhere.
      queueMicrotask(() => {
        const isLost = document.activeElement === document.body;
        if (isLost && opener instanceof HTMLElement && opener.isConnected) opener.focus();
      });
    };
  }, []);
  return heading;
}
