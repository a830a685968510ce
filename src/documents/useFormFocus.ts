import { type RefObject, useLayoutEffect } from 'react';

/**
 * For a form that opens beside a list, or in its place: its heading has the focus then, and comes into
 * sight. Whoever closes the form goes on at what he had opened it by.
 */
export function useFormFocus(heading: RefObject<HTMLHeadingElement | null>): void {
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
  }, [heading]);
}
