import { useId, useRef } from 'react';
import { isReason } from '../isReason.ts';
import { useDraftState } from '../useDraftState.ts';

export interface Reason {
  readonly text: string;
  readonly type: (text: string) => void;
  /** Names what asks for it, for all that is off until it is given. */
  readonly askedBy: string;
  readonly isMissing: boolean;
  /** After a decision: it stands there for the next one, but nobody who comes back later finds it. */
  readonly markUsed: () => void;
}

/** What goes along with every decision on a page. Until the first one it outlasts the page, and its session. */
export function useReason(about: string): Reason {
  const used = useRef('');
  const askedBy = useId();
  const [text, type, beginAnew] = useDraftState(`reason:${about}`, () => used.current);
  const latest = useRef(text);
  latest.current = text;
  return {
    text,
    type,
    askedBy,
    isMissing: !isReason(text),
    markUsed() {
      // Somebody may have gone on typing since.
      if (latest.current !== text) return;
      used.current = text;
      beginAnew();
    },
  };
}
