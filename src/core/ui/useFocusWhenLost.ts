import { type RefObject, useEffect, useRef } from 'react';
import { takeLostFocus } from './takeLostFocus.ts';

/** Focuses `target` when `done` changes and the button that the user clicked has disappeared. */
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
