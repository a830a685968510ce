import { useRef } from 'react';
import { useDraftState } from '../editing/useDraftState.ts';

export interface Reason {
  readonly text: string;
  readonly type: (text: string) => void;
  /** After a decision: it stands there for the next one, but nobody who comes back later finds it. */
  readonly markUsed: () => void;
}

/** What goes along with every decision on a page. Until the first one it outlasts the page, and its session. */
export function useReason(about: string): Reason {
  const used = useRef('');
  const [text, type, beginAnew] = useDraftState(`reason:${about}`, () => used.current);
  const latest = useRef(text);
  latest.current = text;
  return {
    text,
    type,
    markUsed() {
      // Somebody may have gone on typing since.
      if (latest.current !== text) return;
      used.current = text;
      beginAnew();
    },
  };
}
