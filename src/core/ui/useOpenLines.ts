import { useCallback, useState } from 'react';
import { useRetainedIds } from './useRetainedIds.ts';

interface Line {
  readonly id: string;
  readonly completed: boolean;
}

/**
 * Which lines of a checklist stand open; the others are folded away as done. What is ticked or taken back by hand keeps its
 * place, for which `hold` is told of it; what a colleague takes back comes out of the fold.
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
