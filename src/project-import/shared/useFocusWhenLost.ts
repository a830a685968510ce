import { type RefObject, useEffect, useRef } from 'react';

/** Whoever pressed a button that has gone with what it did goes on here. */
export function useFocusWhenLost(target: RefObject<HTMLElement | null>, done: string | number) {
  const lastDone = useRef(done);
  useEffect(() => {
    if (lastDone.current === done) return;
    lastDone.current = done;
    if (document.activeElement === document.body) target.current?.focus({ preventScroll: true });
  }, [target, done]);
}
