import { type RefObject, useEffect, useRef } from 'react';
import { takeLostFocus } from './takeLostFocus.ts';

/** Whoever pressed a button that has gone with what it did goes on here. */
export function useFocusWhenLost(
  target: RefObject<HTMLElement | null>,
  done: string | number,
  { preventScroll = true }: FocusOptions = {},
) {
  const lastDone = useRef(done);
  useEffect(() => {
    if (lastDone.current === done) return;
    lastDone.current = done;
    takeLostFocus(target.current, { preventScroll });
  }, [target, done, preventScroll]);
}
