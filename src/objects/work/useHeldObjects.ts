import { useState } from 'react';
import type { HeldObject } from './buildBoardRows.ts';

const NONE: readonly HeldObject[] = [];

/** What was changed in a list since it was asked for; another list begins without. */
export function useHeldObjects(list: string) {
  const [state, setState] = useState({ list, held: NONE });
  const held = state.list === list ? state.held : NONE;

  function hold(next: HeldObject) {
    setState((current) => {
      const known = current.list === list ? current.held : NONE;
      const earlier = known.find(({ object }) => object.id === next.object.id);
      // What becomes of a change is told late, when another list may stand there.
      if (!earlier && next.outcome !== 'sending') return current;
      const others = known.filter((other) => other !== earlier);
      return { list, held: [...others, next] };
    });
  }
  return { held, hold };
}
