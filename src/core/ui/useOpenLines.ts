import { useCallback, useState } from 'react';
import { useRetainedIds } from './useRetainedIds.ts';

interface Line {
  readonly id: string;
  readonly completed: boolean;
}

/**
 * Returns which lines of a checklist are open. All others are done and folded away. Call `hold` for each line that
 * the user checks or unchecks, so that it stays where it is. A line that a colleague unchecks is unfolded.
 */
export function useOpenLines(lines: readonly Line[], list: string) {
  const [held, setHeld] = useState<ReadonlySet<string>>(new Set());
  const open = useRetainedIds(
    lines.filter(({ id, completed }) => !completed && !held.has(id)).map(({ id }) => id),
    list,
  );
  return {
    isOpen: ({ id }: Pick<Line, 'id'>) => open.has(id),
    hold: useCallback(
      (id: string) => setHeld((latest) => (latest.has(id) ? latest : new Set([...latest, id]))),
      [],
    ),
  };
}
