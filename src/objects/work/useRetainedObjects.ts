import { useState } from 'react';
import type { WorkObject } from '../../core/contracts/work.ts';
import { mergeById } from '../../offline/packages/mergePackages.ts';

interface BoardList {
  /** Identifies the list, and whether the server has answered since the board was opened. */
  readonly list: string;
  readonly readAt: number;
  readonly listed: readonly WorkObject[];
}

/**
 * Returns all objects that the list has contained since it was opened, in their original order. If an assignment
 * moved a card or removed it from the filter, the next card would slide under the user's thumb.
 */
export function useRetainedObjects({ list, readAt, listed }: BoardList): readonly WorkObject[] {
  const [last, setLast] = useState({ list, readAt, retained: listed });
  if (last.list === list && last.readAt === readAt) return last.retained;
  const retained = last.list === list ? mergeById(last.retained, listed) : listed;
  setLast({ list, readAt, retained });
  return retained;
}
