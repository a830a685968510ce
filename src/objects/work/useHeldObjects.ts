import { useState } from 'react';
import type { HeldObject } from './buildBoardRows.ts';

const NONE: readonly HeldObject[] = [];

/** The user's changes to the objects of a list. Empty again when another list is shown. */
export function useHeldObjects(list: string) {
  const [state, setState] = useState({ list, held: NONE });
  const held = state.list === list ? state.held : NONE;

  function hold(next: HeldObject) {
    setState((current) => {
      const known = current.list === list ? current.held : NONE;
      const earlier = known.find(({ object }) => object.id === next.object.id);
      // The outcome of a change may arrive when another list is already shown.
      if (!earlier && next.outcome !== 'sending') return current;
      const others = known.filter((other) => other !== earlier);
      return { list, held: [...others, next] };
    });
  }
  return { held, hold };
}
