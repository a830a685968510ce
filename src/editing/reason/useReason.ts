import { useRef } from 'react';
import { useDraftState } from '../forms/useDraftState.ts';
import { type AskedReason, useAskedReason } from './useAskedReason.ts';

export interface Reason extends AskedReason {
  /**
   * Call this after a decision. The reason stays in the field for the next decision, but isn't restored when the
   * user returns to the page later.
   */
  readonly markUsed: () => void;
}

/**
 * The reason that is sent with every decision on a page. Unused text is kept when the user leaves the page or the
 * session ends.
 */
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
