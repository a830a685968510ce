import { useState } from 'react';
import type { WorkObject } from '../../core/contracts/work.ts';
import { mergeById } from '../../offline/packages/mergePackages.ts';

interface BoardList {
  /** Names the list, and whether it was answered since the board opened. */
  readonly list: string;
  readonly readAt: number;
  readonly listed: readonly WorkObject[];
}

/**
 * The objects that a list has named since it was asked for, in the places that they had. A claim, also a colleague's, would
 * carry them off by filter or order, and the next card slide under the thumb.
 */
export function useRetainedObjects({ list, readAt, listed }: BoardList): readonly WorkObject[] {
  const [last, setLast] = useState({ list, readAt, retained: listed });
  if (last.list === list && last.readAt === readAt) return last.retained;
  const retained = last.list === list ? mergeById(last.retained, listed) : listed;
  setLast({ list, readAt, retained });
  return retained;
}
