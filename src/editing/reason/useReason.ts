import { useRef } from 'react';
import { useDraftState } from '../forms/useDraftState.ts';
import { type AskedReason, useAskedReason } from './useAskedReason.ts';

export interface Reason extends AskedReason {
  /** After a decision: it stands there for the next one, but nobody who comes back later finds it. */
  readonly markUsed: () => void;
}

/** What goes along with every decision on a page. Until the first one it outlasts the page, and its session. */
export function useReason(about: string): Reason {
  const used = useRef('');
  const [text, type, forgetSent] = useDraftState(`reason:${about}`, () => used.current);
  return {
    ...useAskedReason(text, type),
    markUsed() {
      used.current = text;
      forgetSent();
    },
  };
}
