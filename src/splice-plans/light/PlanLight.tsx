import { useMemo } from 'react';
import type { Light } from './followLight.ts';
import { UnlitPoints } from './UnlitPoints.tsx';
import { type PlannedPlace, useLight } from './useLight.ts';

interface Props extends PlannedPlace {
  /** Ids of tubes that are about to be put in reserve, beside those that are. */
  readonly reserving?: readonly string[] | undefined;
}

const none: readonly string[] = [];

/** Who gets no light by the plan of a closure or POP. */
export function PlanLight(props: Props) {
  return <UnlitPoints {...usePlanLight(props)} />;
}

export function usePlanLight({ reserving = none, ...place }: Props): Light {
  const { reserves } = place.workspace;
  const reserved = useMemo(
    () => new Set([...reserves.map(({ tubeId }) => tubeId), ...reserving]),
    [reserves, reserving],
  );
  return useLight(place, { reserved });
}
