import { useMemo } from 'react';
import type { ReserveAllocation } from '../../core/contracts/planning.ts';
import { useHouses } from '../houses/useHouses.ts';
import { useDarkTubes } from '../light/useDarkTubes.ts';
import { listReserves, type ReserveLight } from './allocation.ts';

/** What the closure's other cables and the houses at it make of its reserves. */
export function useReserveLight(
  projectId: string,
  muffeId: string,
  view: ReserveAllocation | undefined,
): ReserveLight {
  const reserves = useMemo(() => (view ? listReserves(view) : []), [view]);
  const houses = useHouses(projectId, muffeId);
  return { ...useDarkTubes(projectId, muffeId, reserves), houses };
}
